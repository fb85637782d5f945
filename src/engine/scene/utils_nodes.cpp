/*
 * Creates, clears, attaches and switches nodes by short series of calls on Node, with no state of
 * its own. Functions that take a node by pointer check it for null first, except
 * CreateObjToParent, which hands its parent on to SetParent. A layer's name is turned into its
 * number, and the overload for numbers does the rest.
 */
#include "engine/scene/utils_nodes.h"

#include "core/log_util.h"
#include "engine/scene/layers.h"
#include "engine/scene/node.h"

namespace client::Utils {

Node* CreateObjToParent(Node* parentTrans, std::string name) {
    Node* node = Node::Create(std::move(name));
    node->SetParent(parentTrans);
    node->SetLocalPosition({});
    node->SetLocalScale(ONES);
    return node;
}

void CleanChildObj(Node* resObject) {
    if (!resObject)
        return;
    // Goes from the last child to the first, so the indices still ahead stay right even if a child
    // leaves the list.
    for (int32_t i = resObject->ChildCount() - 1; i >= 0; --i)
        resObject->Child(i)->Destroy();
}

void BindObjToParent(Node* resTrans, Node* parentTrans, const Vector3& localPosition,
                     const Vector3& localRotation, const Vector3& localScale) {
    if (!resTrans || !parentTrans)
        return;
    resTrans->SetParent(parentTrans);
    // Local values count from the parent, so they are set once the new one is in place.
    resTrans->SetLocalPosition(localPosition);
    resTrans->SetLocalEuler(localRotation);
    resTrans->SetLocalScale(localScale);
}

void UnBindParentObj(Node* resObject) {
    if (resObject)
        resObject->SetParent(nullptr);
}

void SetTransformLayer(Node& trans, std::string_view strLayer) {
    int32_t layer = Layers::Find(strLayer);
    if (layer < 0)
        LogUtil::ErrorLog("there is no layer {0}", strLayer);
    else
        SetTransformLayer(trans, layer);
}

void SetTransformLayer(Node& trans, int32_t nLayer) {
    if (nLayer < 0 || nLayer >= Layers::COUNT)
        LogUtil::ErrorLog("there is no layer {0}", nLayer);
    else
        trans.SetLayerBelow(nLayer);
}

void SetShown(Node* node, bool isShown) {
    if (node != nullptr)
        node->SetActive(isShown);
}

void SetTransformActive(Node* trans, bool isActive) {
    if (!trans)
        return;
    // What wakes or sleeps may take children away.
    for (int32_t i = 0; i < trans->ChildCount(); ++i)
        trans->Child(i)->SetActive(isActive);
}

} // namespace client::Utils
