/** A text of the app that the browser has translated. It is empty while its translation is shown. */
interface Translated {
  text: Text
  original: string
  translation: ChildNode
}

/**
 * Lets the app change its texts while the browser translates the page. The browser removes each text and inserts a
 * translation. The app would go on changing the old text, which nobody sees: a sum would stay as it was. It also fails
 * if it inserts something before a text that is gone. Therefore each text returns to its place, but empty. When the app
 * changes or removes it, the translation disappears, and the browser translates the new text.
 */
export function followTranslation() {
  /** By text and by translation. */
  const all = new WeakMap<Node, Translated>()

  function restore(node: Node, isChanged = false) {
    const found = all.get(node)
    if (!found) return
    const { text, original, translation } = found
    all.delete(text)
    all.delete(translation)
    // The app may have changed the text to an empty one.
    if (!isChanged) text.data ||= original
    // Inserts the text again, because some browsers only translate what is new.
    if (text.nextSibling === translation) translation.replaceWith(text)
    else translation.remove()
  }

  const observer = new MutationObserver((changes) => {
    for (const { type, target, removedNodes, addedNodes, nextSibling } of changes) {
      if (type === 'characterData') restore(target, true)
      for (const text of removedNodes) {
        restore(text)
        if (!(text instanceof Text) || !text.data || text.parentNode) continue
        const translation = nextSibling ? nextSibling.previousSibling : target.lastChild
        // Browsers insert a `font` element or a text. The app also replaces texts by others, but in one step.
        const isTranslation =
          translation?.nodeName === 'FONT' ||
          (translation instanceof Text && translation.data && !addedNodes.length)
        if (!isTranslation || all.has(translation)) continue
        const found = { text, original: text.data, translation }
        all.set(text, found).set(translation, found)
        translation.before(text)
        text.data = ''
        observer.observe(text, { characterData: true })
      }
    }
    // Forget the changes that this function has just made.
    observer.takeRecords()
  })
  observer.observe(document.body, { childList: true, subtree: true })
}
