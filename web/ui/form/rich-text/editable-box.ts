import { useRef, useState } from 'preact/hooks';

type Sanitise = (html: string) => string;

export type EditableBox = ReturnType<typeof createEditableBox>;

/** The workings of an editable region: all that enters or leaves it is sanitised, and its caret outlives the focus. */
export function createEditableBox(sanitise: Sanitise) {
  const box: { current: HTMLDivElement | null } = { current: null };
  let selection: Range | undefined;

  const holds = (range: Range) => !!box.current?.contains(range.commonAncestorContainer);
  const nodesOf = (html: string) => new DOMParser().parseFromString(sanitise(html), 'text/html').body.childNodes;

  function rememberSelection() {
    const current = getSelection();
    const range = current?.rangeCount ? current.getRangeAt(0) : undefined;
    if (range && holds(range)) selection = range.cloneRange();
  }

  function select(range: Range) {
    getSelection()?.removeAllRanges();
    getSelection()?.addRange(range);
    rememberSelection();
  }

  function restoreSelection() {
    if (document.activeElement === box.current) rememberSelection();
    const range = selection;
    box.current?.focus();
    if (range && holds(range)) select(range);
    else rememberSelection();
  }

  /** For a question in between, which gives the focus back without the selection: answers how to select it again. */
  function holdSelection(): () => void {
    if (document.activeElement === box.current) rememberSelection();
    const held = selection?.cloneRange();
    return () => {
      box.current?.focus();
      if (held && holds(held)) select(held);
    };
  }

  function apply(command: string, argument?: string) {
    restoreSelection();
    document.execCommand(command, false, argument);
    // A new link is left selected, and the next key would replace it.
    if (command === 'createLink') getSelection()?.collapseToEnd();
    rememberSelection();
  }

  function paint(command: string, colour: string) {
    // Given the colour that the text has anyway, the web view takes its own markup away. At a caret it ignores
    // "transparent", and a highlight would go on.
    const usual = command === 'foreColor' && box.current ? getComputedStyle(box.current).color : 'initial';
    apply(command, colour || usual);
  }

  /** As real nodes, since the web view's own command rewrites what it is given. */
  function replace(range: Range | undefined, html: string) {
    const fragment = document.createDocumentFragment();
    fragment.append(...nodesOf(html));
    if (!range || !holds(range)) return box.current?.append(fragment);
    range.deleteContents();
    range.insertNode(fragment);
    range.collapse(false);
  }

  function insertAtCaret(html: string) {
    restoreSelection();
    const range = selection;
    replace(range, html);
    if (range && holds(range)) select(range);
  }

  /**
   * For something that comes later: answers how to insert it in place of what is selected now. By then the caret may
   * have moved on, and is left alone. It answers false once the box has gone.
   */
  function holdPlace(): (html: string) => boolean {
    if (document.activeElement === box.current) rememberSelection();
    const held = selection;
    const place = held?.cloneRange();
    return (html) => {
      if (!box.current) return false;
      if (selection !== held || document.activeElement !== box.current) replace(place, html);
      else {
        // A question in between may have given the focus back with the caret at the start.
        if (place && holds(place)) select(place);
        insertAtCaret(html);
      }
      return true;
    };
  }

  function paste(event: ClipboardEvent) {
    event.preventDefault();
    const html = sanitise(event.clipboardData?.getData('text/html').replace(/\s*\n\s*/g, ' ') ?? '');
    if (html) document.execCommand('insertHTML', false, html);
    else document.execCommand('insertText', false, event.clipboardData?.getData('text/plain'));
  }

  /** What is the same from the start on stays in place, and with it the caret of someone who is typing there. */
  function fill(html: string) {
    const [shown, next] = [[...(box.current?.childNodes ?? [])], [...nodesOf(html)]];
    const firstChange = shown.findIndex((node, index) => !node.isEqualNode(next[index] ?? null));
    const kept = firstChange < 0 ? shown.length : firstChange;
    for (const node of shown.slice(kept)) node.remove();
    box.current?.append(...next.slice(kept));
  }
  // oxlint-disable-next-line no-restricted-properties -- read only, and sanitised at once
  const read = () => sanitise(box.current?.innerHTML ?? '');

  function selectedHtml(): string {
    const holder = document.createElement('div');
    if (selection && holds(selection)) holder.append(selection.cloneContents());
    // oxlint-disable-next-line no-restricted-properties -- read only, and sanitised at once
    return sanitise(holder.innerHTML);
  }

  return {
    box,
    selectedHtml,
    nodesOf,
    fill,
    read,
    apply,
    paint,
    insertAtCaret,
    holdSelection,
    holdPlace,
    paste,
    rememberSelection,
  };
}

export function useEditableBox(sanitise: Sanitise): EditableBox {
  const latest = useRef(sanitise);
  latest.current = sanitise;
  return useState(() => createEditableBox((html) => latest.current(html)))[0];
}
