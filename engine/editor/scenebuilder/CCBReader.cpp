/*
 * Reads scene-builder data into a tree of nodes and starts its auto-play sequence. The public ways
 * in meet in readOutermost(), which opens the budget and the list of files being read;
 * readAndPlay() then handles one document, and a nested one passes through it again with a reader
 * of its own. The stream runs forward, so the order is fixed: header, string cache, sequences,
 * then the records, each with its tracks, properties and children. What is not wanted has to be
 * read all the same, to reach what follows. After a failure ok() is false, the loops end and the
 * document is given up as a whole. Managers gather in a list that all nested readers share, and
 * become user objects when the whole tree stands.
 */
#include "engine/editor/scenebuilder/CCBReader.h"

#include "engine/director/Director.h"
#include "engine/editor/LoadBudget.h"
#include "engine/editor/scenebuilder/CCBFile.h"
#include "engine/editor/scenebuilder/NodeLoader.h"
#include "engine/editor/scenebuilder/NodeLoaderLibrary.h"
#include "engine/foundation/base/Data.h"
#include "engine/foundation/base/log.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/files/FileUtils.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace scenebuilder {

using namespace engine;

namespace {

constexpr const char* extension = ".ccbi";
constexpr int readableVersion = 5;

// A channel of callbacks or sounds, null without keyframes. `readValues` reads what follows the time of each.
template <class ReadValues>
CCBSequenceProperty* readChannel(DocumentStream& stream, const ReadValues& readValues) {
  int left = stream.readCount();
  // Null lets the animation manager leave the channel out of the root's clock.
  if (left == 0) return nullptr;
  auto* channel = autoreleased(new CCBSequenceProperty);
  // The count comes from the data, so the loop also ends at the first failure; a damaged count
  // can't keep it going past the end.
  for (; left > 0 && stream.ok(); --left) {
    auto* keyframe = autoreleased(new CCBKeyframe);
    keyframe->setTime(stream.readFloat());
    keyframe->setValue(Value(readValues()));
    channel->getKeyframes().pushBack(keyframe);
  }
  return channel;
}

void cutTo(Vector<Node*>& nodes, std::ptrdiff_t size) {
  while (nodes.size() > size) nodes.popBack();
}

}  // namespace

CCBReader::CCBReader(NodeLoaderLibrary* library, CCBMemberVariableAssigner* assigner, CCBSelectorResolver* resolver,
                     NodeLoaderListener* listener)
    : nodeLoaderLibrary(library),
      memberVariableAssigner(assigner),
      selectorResolver(resolver),
      nodeLoaderListener(listener) {
  init();
}

// Not a full copy: the nested reader shares the loaders, the root path and the knowledge of loaded
// sheets, but has its own manager and empty lists. The open files and the depth are handed over by
// readNestedDocument().
CCBReader::CCBReader(const CCBReader& outer)
    : CCBReader(outer.nodeLoaderLibrary, outer.memberVariableAssigner, outer.selectorResolver,
                outer.nodeLoaderListener) {
  ccbRootPath = outer.ccbRootPath;
  loadedSpriteSheets = outer.loadedSpriteSheets;
}

CCBReader::~CCBReader() = default;

bool CCBReader::init() {
  // An earlier manager lives on with whoever holds it, such as the root of the document read
  // before.
  animationManager = RefPtr<CCBAnimationManager>::adopt(new CCBAnimationManager);
  animationManager->setRootContainerSize(Director::getInstance()->getWinSize());
  return true;
}

// ---- Reading ----

Node* CCBReader::readNodeGraphFromFile(const std::string& file, Ref* newOwner) {
  return readNodeGraphFromFile(file, newOwner, Director::getInstance()->getWinSize());
}

Node* CCBReader::readNodeGraphFromFile(const std::string& file, Ref* newOwner, const Size& parentSize) {
  // "menu" and "menu.ccbi" name the same file.
  const std::string name = endsWith(file, extension) ? file : file + extension;
  // Told here, because readAndPlay() keeps silent about data that does not begin as a document.
  if (!FileUtils::getInstance()->isFileExist(name)) tellMistake("there is no scene-builder file " + name);
  if (file.empty()) return nullptr;
  return readOutermost(FileUtils::getInstance()->getDataFromFile(name), identityOf(name), newOwner, parentSize);
}

Node* CCBReader::readNodeGraphFromData(std::shared_ptr<Data> data, Ref* newOwner, const Size& parentSize) {
  // Data has no path, so it goes by an empty one and is called "the data" in messages.
  return readOutermost(data ? *data : Data::Null, "", newOwner, parentSize);
}

Node* CCBReader::readOutermost(const Data& data, const std::string& path, Ref* newOwner, const Size& parentSize) {
  // `openFiles` is filled just while a document is read. A loader or listener that calls back into
  // this reader would otherwise replace the stream under the running read.
  if (!openFiles.empty()) {
    log("CCBReader: a reader that is reading can't begin another document");
    return nullptr;
  }
  // Listeners and callbacks run during the read and may release the reader.
  const RefPtr<CCBReader> self(this);
  // Nested readers ask the same static budget, so its limits hold for the outermost document
  // together with all that it nests.
  const LoadBudget budget(path.empty() ? "CCBReader" : path);
  const auto documents = std::make_shared<std::vector<Document>>();
  openFiles = {path};
  Node* root = readAndPlay(data, newOwner, parentSize, documents);
  openFiles.clear();
  for (const auto& [node, manager] : *documents) {
    if (!node) continue;
    // Set at the very end, since readDocument() has cleared the user objects of the whole tree.
    // From here on the root keeps its manager.
    node->setUserObject(manager);
    if (!scriptControlled) continue;
    nodesWithAnimationManagers.pushBack(node);
    animationManagersForNodes.pushBack(manager);
  }
  return root;
}

// Expects the document's path at the end of openFiles. Null has been logged, unless it is no document at all.
Node* CCBReader::readAndPlay(const Data& data, Ref* newOwner, const Size& parentSize, AnimationManagerMap map) {
  const bool isNested = openFiles.size() > 1;
  const Size container = parentSize;  // which may be that of the manager that goes now
  owner = newOwner;
  // A manager that has already served a document belongs to that one's root, so another is made.
  // One that was set beforehand and is still unused stays.
  if (animationManager->hasDocument()) init();
  animationManager->setRootContainerSize(container);
  animationManager->setOwner(owner);

  // The stream reads from the caller's bytes, which have to live until it is given an empty span
  // below.
  open(data.span());
  Node* root = readDocument(!isNested, std::move(map));
  const std::string path = openFiles.back().empty() ? "the data" : openFiles.back();
  const bool told = LoadBudget::isSpent();
  if (!ok() && !told) tellMistake("CCBReader: " + path + " is damaged: " + getFailure());
  // Here the stream itself did not fail: the bytes are no document, have another version, or their
  // root record gave no node.
  if (ok() && !root && isNested) tellMistake("CCBReader: the nested document " + path + " can't be read");
  open({});
  if (!root) return nullptr;

  // Comes before the start, which decides by this mark whether to stop all actions of the root or
  // just its own.
  if (isNested) animationManager->shareNode(root);
  // A nested timeline therefore runs while the document around it is still being read, which is
  // why readDocument() has to stop it when that one fails.
  if (const int id = animationManager->getAutoPlaySequenceId(); id != CCBSequence::NONE)
    animationManager->runAnimationsForSequenceIdTweenDuration(id, 0);
  return root;
}

// ---- Settings and lists ----

void CCBReader::setAnimationManager(CCBAnimationManager* manager) {
  // Null is passed over, because the reader uses its manager without asking whether there is one.
  if (manager) animationManager = manager;
}

void CCBReader::addOwnerOutletNode(Node* node) {
  if (node) ownerOutletNodes.pushBack(node);
}

void CCBReader::addOwnerCallbackNode(Node* node) {
  if (node) ownerCallbackNodes.pushBack(node);
}

// ---- For loaders ----

SpriteFrame* CCBReader::loadSpriteFrame(const std::string& sheet, const std::string& file) {
  if (file.empty()) return nullptr;
  // Without a sheet the file is an image of its own, and the frame covers its whole texture.
  if (sheet.empty()) {
    Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(ccbRootPath + file);
    return texture ? SpriteFrame::createWithTexture(texture, Rect(Vec2(), texture->getContentSize())) : nullptr;
  }
  SpriteFrameCache* cache = SpriteFrameCache::getInstance();
  // insert() answers true just the first time, so this reader adds a sheet once, however many
  // sprites use it. Nested readers start with a copy of the set and don't add it again either.
  if (loadedSpriteSheets.insert(ccbRootPath + sheet).second) cache->addSpriteFramesWithFile(ccbRootPath + sheet);
  return cache->getSpriteFrameByName(file);
}

Node* CCBReader::readNestedDocument(const std::string& file, Node* parent) {
  // The record names the source document, so its extension is replaced: "menu.ccb" leads to
  // "menu.ccbi".
  const std::string name = deletePathExtension(ccbRootPath + file) + extension;
  const std::string path = identityOf(name);
  // The list holds the documents that are being read at this moment. One that was finished earlier
  // is not among them, so the same document may be nested twice side by side.
  const bool holdsItself = std::ranges::count(openFiles, path) > 0;
  // The outermost document counts in openFiles.size(), so DEEPEST_DOCUMENT is the number of levels
  // allowed below it.
  if (holdsItself || openFiles.size() > DEEPEST_DOCUMENT) {
    tellMistake("CCBReader: the nested document " + path + (holdsItself ? " holds itself" : " lies too deep"));
    return nullptr;
  }
  const auto nested = RefPtr<CCBReader>::adopt(new CCBReader(*this));
  nested->openFiles = openFiles;
  nested->openFiles.push_back(path);
  // Carrying the depth over makes DEEPEST_RECORD a bound for the whole tree and not for each
  // document.
  nested->depth = depth - 1;  // its root takes the place of the present record
  Node* root = nested->readAndPlay(FileUtils::getInstance()->getDataFromFile(name), owner,
                                   animationManager->getContainerSize(parent), animationManagerMap);
  // A nested document with another kind of control keeps its owner lists to itself, since nothing
  // reads the two kinds alike.
  if (root && scriptControlled && nested->scriptControlled) carryOwnerLists(*nested);
  return root;
}

void CCBReader::carryOwnerLists(const CCBReader& nested) {
  // Names, events and nodes are appended together, so that entries at the same place still belong
  // together.
  std::ranges::copy(nested.ownerOutletNames, std::back_inserter(ownerOutletNames));
  std::ranges::copy(nested.ownerCallbackNames, std::back_inserter(ownerCallbackNames));
  std::ranges::copy(nested.ownerCallbackControlEvents, std::back_inserter(ownerCallbackControlEvents));
  for (Node* node : nested.ownerOutletNodes) addOwnerOutletNode(node);
  for (Node* node : nested.ownerCallbackNodes) addOwnerCallbackNode(node);
}

// ---- The document ----

Node* CCBReader::readDocument(bool cleanUp, AnimationManagerMap map) {
  if (!readHeader()) return nullptr;
  if (!map) map = std::make_shared<std::vector<Document>>();
  animationManagerMap = map;
  // These sizes mark where this document begins in the lists, so a failure can cut them back and
  // leave the entries of earlier documents alone.
  const auto firstNested = std::ssize(*map);
  const std::size_t names[] = {ownerOutletNames.size(), ownerCallbackNames.size(), ownerCallbackControlEvents.size()};
  const std::ptrdiff_t nodes[] = {ownerOutletNodes.size(), ownerCallbackNodes.size()};

  // The string cache has to come first: sequences and records refer to their names through it.
  Node* root = readStringCache() && readSequences() ? readNodeGraph(nullptr) : nullptr;
  const auto nested = std::span(*map).subspan(firstNested);
  if (!root) {  // nothing of it stays: timelines that run would keep their nodes
    for (const Document& document : nested) document.manager->stopAnimations();
    map->resize(firstNested);
    ownerOutletNames.resize(names[0]);
    ownerCallbackNames.resize(names[1]);
    ownerCallbackControlEvents.resize(names[2]);
    cutTo(ownerOutletNodes, nodes[0]);
    cutTo(ownerCallbackNodes, nodes[1]);
    // The present manager has already taken in part of the failed document.
    init();
    return nullptr;
  }

  // If the root record was a nested document, its root is now ours and already stands in the list.
  // The entry is then taken over, and keepInner() lets stopAnimations() reach the manager that
  // stood there.
  const auto inner = std::ranges::find_if(nested, [root](const Document& document) { return document.root == root; });
  if (inner == nested.end())
    map->push_back({root, animationManager});
  else  // the root record was a nested document, and a node has only one user object
    animationManager->keepInner(std::exchange(inner->manager, animationManager));
  // readAndPlay() asks for this at the outermost document alone, so the tree is walked once,
  // before readOutermost() sets the managers.
  if (cleanUp) clearUserObjects(root);
  return root;
}

bool CCBReader::readHeader() {
  // Asking atEnd() first means that short or foreign data is no failure of the stream: it gives
  // null, and ok() stays true.
  for (const char letter : std::string_view("ibcc"))
    if (atEnd() || readByte() != letter) return false;
  if (const int version = readInt(false); version != readableVersion) {
    // If the version itself could not be read, readAndPlay() reports the damage, and a word about
    // versions would mislead.
    if (ok())
      tellMistake("WARNING! Incompatible ccbi file version (file: " + std::to_string(version) +
                  " reader: " + std::to_string(readableVersion) + ")");
    return false;
  }
  // This flag also decides the layout of what follows: records carry a controller name just when
  // it is set.
  scriptControlled = readBool();
  animationManager->beginDocument(scriptControlled);
  return ok();
}

bool CCBReader::readSequences() {
  for (int left = readCount(); left > 0 && ok(); --left) {
    auto* sequence = autoreleased(new CCBSequence);
    sequence->setDuration(readFloat());
    sequence->setName(readCachedString().c_str());
    sequence->setSequenceId(readInt(false));
    // Read as signed, unlike the id itself, because -1 stands for no chained sequence.
    sequence->setChainedSequenceId(readInt(true));
    readCallbackKeyframesForSeq(sequence);
    readSoundKeyframesForSeq(sequence);
    animationManager->getSequences().pushBack(sequence);
  }
  // Stands behind the last sequence and is signed as well; -1 means that nothing starts by itself.
  animationManager->setAutoPlaySequenceId(readInt(true));
  return ok();
}

bool CCBReader::readCallbackKeyframesForSeq(CCBSequence* sequence) {
  sequence->setCallbackChannel(readChannel(*this, [this] {
    const std::string& name = readCachedString();
    const auto target = TargetType(readInt(false));
    if (scriptControlled)
      animationManager->getKeyframeCallbacks().emplace_back(CCBAnimationManager::keyframeCallbackText(target, name));
    return ValueVector{Value(name), Value(int(target))};
  }));
  return ok();
}

bool CCBReader::readSoundKeyframesForSeq(CCBSequence* sequence) {
  sequence->setSoundChannel(readChannel(*this, [this] {  // braces are read from the left: file, pitch, pan, gain
    return ValueVector{Value(readCachedString()), Value(readFloat()), Value(readFloat()), Value(readFloat())};
  }));
  return ok();
}

void CCBReader::clearUserObjects(Node* node) {
  node->setUserObject(nullptr);
  for (Node* child : node->getChildren()) clearUserObjects(child);
}

// ---- Records ----

Node* CCBReader::readNodeGraph(Node* parent) {
  if (depth >= DEEPEST_RECORD) fail("its nodes stand too deep below each other");
  // A record that is dropped takes its children along, but its siblings have to be read as usual,
  // so the state from above comes back at the end.
  const bool droppingAbove = dropping;
  ++depth;
  // Dropped records draw on the budget too, since the call comes before it is known whether there
  // will be a node.
  Node* node = ok() && LoadBudget::takeNode() ? readRecord(parent) : nullptr;
  --depth;
  dropping = droppingAbove;
  // Turning a spent budget into a failure of the stream ends the loops at every level above, as
  // they ask ok().
  if (LoadBudget::isSpent()) fail("it holds too much");
  // A node that was already made is given up when anything below it failed.
  return ok() ? node : nullptr;
}

Node* CCBReader::readRecord(Node* parent) {
  const std::string& className = readCachedString();
  const std::string controllerName = scriptControlled ? readCachedString() : "";
  const auto memberTarget = TargetType(readInt(false));
  // The name is stored just for records with a target; reading it for others would shift all that
  // follows.
  const std::string memberName = memberTarget != TargetType::NONE ? readCachedString() : "";
  if (!ok()) return nullptr;

  // Held for the whole record, because reading the children may run code that changes the library.
  const RefPtr<NodeLoader> loader = nodeLoaderLibrary ? nodeLoaderLibrary->getNodeLoader(className) : nullptr;
  if (!loader && !dropping) log("no corresponding node loader for %s", className.c_str());
  Node* node = loader && !dropping ? loader->loadNode(parent, this) : nullptr;
  dropping = !node;
  // Read for dropped records as well, as the tracks lie before the properties in the stream.
  CCBAnimationManager::Tracks tracks = readTracks();
  if (dropping) {
    NodeLoader::skipProperties(this);
    // With `dropping` set these calls make no nodes and load no sprite frames; they move the
    // stream past the children.
    for (int left = readCount(); left > 0 && ok(); --left) readNodeGraph(nullptr);
    return nullptr;
  }

  // The first node made is the root. It is set before its properties and children are read, since
  // their members and callbacks may be meant for it.
  if (!animationManager->getRootNode()) {
    animationManager->setRootNode(node);
    if (scriptControlled) animationManager->setDocumentControllerName(controllerName);
  }
  // The names stand there just while this record's properties are parsed, and are cleared before
  // the children bring their own. This has to precede addNode(), which takes the tracks away.
  for (const auto& [sequenceId, ofSequence] : tracks)
    for (const auto& [name, track] : ofSequence) animatedProperties.insert(name);
  if (!tracks.empty()) animationManager->addNode(node, std::move(tracks));
  const ValueMap customProperties = loader->parseProperties(node, parent, this);
  animatedProperties.clear();
  if (!ok()) return nullptr;

  auto* standIn = dynamic_cast<CCBFile*>(node);
  if (standIn) node = lift(*standIn);
  if (memberTarget != TargetType::NONE) assignMember(memberTarget, memberName, node);
  if (!scriptControlled) assignCustomProperties(node, customProperties);

  for (int left = readCount(); left > 0 && ok(); --left)
    if (Node* child = readNodeGraph(node)) node->addChild(child);

  if (standIn || !ok()) return node;  // the reader of a nested root has told of it
  // Comes after the children, so a listener finds the subtree complete and hears of children
  // before their parent. A node that listens itself takes the place of the reader's listener.
  if (auto* listener = dynamic_cast<NodeLoaderListener*>(node))
    listener->nodeLoaded(node, loader);
  else if (nodeLoaderListener)
    nodeLoaderListener->nodeLoaded(node, loader);
  return node;
}

CCBAnimationManager::Tracks CCBReader::readTracks() {
  CCBAnimationManager::Tracks tracks;
  for (int sequences = readCount(); sequences > 0 && ok(); --sequences) {
    // A sequence id that occurs twice adds to the same set of tracks.
    auto& ofSequence = tracks[readInt(false)];
    for (int properties = readCount(); properties > 0 && ok(); --properties) {
      auto* track = autoreleased(new CCBSequenceProperty);
      track->setName(readCachedString().c_str());
      track->setType(PropertyType(readInt(false)));
      for (int left = readCount(); left > 0 && ok(); --left)
        track->getKeyframes().pushBack(readKeyframe(track->getType()));
      ofSequence.insert(track->getName(), track);
    }
  }
  return tracks;
}

CCBKeyframe* CCBReader::readKeyframe(PropertyType type) {
  using Easing = CCBKeyframe::EasingType;
  auto* keyframe = autoreleased(new CCBKeyframe);
  keyframe->setTime(readFloat());
  const auto easing = Easing(readInt(false));
  keyframe->setEasingType(easing);
  // Just the easings in this range of the enum have a number stored with them, so its order is
  // tied to the format: moving a value in or out would misread the rest of the data.
  if (easing >= Easing::CUBIC_IN && easing <= Easing::ELASTIC_IN_OUT) keyframe->setEasingOpt(readFloat());
  const StoredValue stored = StoredValue::readOfKeyframe(*this, type);
  keyframe->setValue(stored.asKeyframeValue(type));
  // The first text is the sheet and the second the file. Dropped records load no images.
  if (type == PropertyType::SPRITE_FRAME && !dropping)
    keyframe->setObject(loadSpriteFrame(*stored.texts[0], *stored.texts[1]));
  return keyframe;
}

Node* CCBReader::lift(CCBFile& standIn) {
  Node* node = standIn.getFileNode();  // which the pool keeps until the frame ends
  // The record around the nested document decides where its root stands, so position, rotation,
  // scale and tag of the nested root are overwritten.
  node->setPosition(standIn.getPosition());
  node->setRotation(standIn.getRotation());
  node->setScale(standIn.getScaleX(), standIn.getScaleY());
  node->setTag(standIn.getTag());
  node->setVisible(true);
  animationManager->moveAnimationsFromNode(&standIn, node);
  animationManager->shareNode(node);
  // setRootNode() also corrects which of the listed nodes are held strongly.
  if (animationManager->getRootNode() == &standIn) animationManager->setRootNode(node);
  standIn.setFileNode(nullptr);
  return node;
}

void CCBReader::assignMember(TargetType type, const std::string& name, Node* node) {
  // Scripts connect their members later, so names and nodes are just listed: those for the root
  // with the manager, those for the owner with the reader. Otherwise the member is set at once.
  if (scriptControlled && type == TargetType::DOCUMENT_ROOT) {
    animationManager->addDocumentOutletName(name);
    animationManager->addDocumentOutletNode(node);
  } else if (scriptControlled) {
    addOwnerOutletName(name);
    addOwnerOutletNode(node);
  } else if (Ref* target = animationManager->getTarget(type)) {
    // The target itself is asked first and the reader's assigner after it; the first that accepts
    // the member ends the search.
    for (auto* assigner : {dynamic_cast<CCBMemberVariableAssigner*>(target), memberVariableAssigner})
      if (assigner && assigner->assignMemberVariable(target, name.c_str(), node)) return;
  }
}

void CCBReader::assignCustomProperties(Node* node, const ValueMap& properties) {
  // A node that is no assigner gets none of its custom properties, not even through the reader's
  // assigner, which is asked just for those that the node refuses.
  auto* assigner = properties.empty() ? nullptr : dynamic_cast<CCBMemberVariableAssigner*>(node);
  if (!assigner) return;
  for (const auto& [name, value] : properties)
    if (!assigner->assignCustomProperty(node, name.c_str(), value) && memberVariableAssigner)
      memberVariableAssigner->assignCustomProperty(node, name.c_str(), value);
}

}  // namespace scenebuilder
