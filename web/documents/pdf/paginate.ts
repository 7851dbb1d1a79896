const REPEATED = 'thead, colgroup';
const ROOM_OF_TWO_ROWS = 40;
const HEADINGS = 'h1, h2, h3, h4';
const STACKING_DISPLAYS = new Set(['block', 'flow-root', 'grid', 'list-item', 'table', 'table-row-group']);

/** A block that runs over a page's end, with its stand-in on the page being filled. */
interface OpenBlock {
  original: Element;
  part: Element;
  isFilled: boolean;
}

function canBreakInside(element: Element): boolean {
  const { display, breakInside } = getComputedStyle(element);
  const holdsBlocks = [...element.children].some((child) => !getComputedStyle(child).display.startsWith('inline'));
  return holdsBlocks && STACKING_DISPLAYS.has(display) && breakInside !== 'avoid';
}

/**
 * Moves laid-out content onto pages, breaking between blocks and table rows and repeating a table's head.
 * `addPage` gives the empty area of a new page. A block that cannot break and fits no page is shrunk to fit one.
 */
export function paginate(content: Element, addPage: () => HTMLElement): void {
  let area = addPage();
  let placed: Element[] = [];
  let open: OpenBlock[] = [];

  const target = () => open.at(-1)?.part ?? area;
  const overflows = () => area.scrollHeight > area.clientHeight + 1;

  function enter(original: Element) {
    const part = document.importNode(original, false);
    const repeated = [...original.children].filter((child) => child.matches(REPEATED));
    part.append(...repeated.map((child) => child.cloneNode(true)));
    target().append(part);
    open.push({ original, part, isFilled: false });
  }

  function put(element: Element) {
    target().append(element);
    placed.push(element);
    for (const block of open) block.isFilled = true;
  }

  function shrinkToFit() {
    if (overflows()) area.style.scale = String(area.clientHeight / area.scrollHeight);
  }

  function turnPage() {
    const last = placed.length > 1 ? placed.at(-1) : undefined;
    const blocks = open;
    for (const { part, isFilled } of blocks) if (!isFilled) part.remove();
    // A heading goes with what it names.
    const heading = last?.matches(HEADINGS) ? last : undefined;
    const headingDepth = blocks.findIndex(({ part }) => part === heading?.parentElement) + 1;
    heading?.remove();
    shrinkToFit();

    [area, placed, open] = [addPage(), [], []];
    for (const { original } of blocks.slice(0, headingDepth)) enter(original);
    if (heading) put(heading);
    for (const { original } of blocks.slice(headingDepth)) enter(original);
  }

  /** Ends the page a little early, so that the last rows or the last block of it go to the next one. */
  function endEarlier() {
    const page = area;
    const last = page.lastElementChild;
    if (!last) return;
    const end = last.getBoundingClientRect().bottom - page.getBoundingClientRect().top;
    page.style.maxHeight = `${end - ROOM_OF_TWO_ROWS}px`;
    placed = placed.filter((element) => !last.contains(element));
    last.remove();
    place(last);
    page.style.maxHeight = '';
  }

  function place(node: Node, mayStandAlone = false) {
    target().append(node);
    if (!(node instanceof Element)) return;
    const { breakBefore } = getComputedStyle(node);
    const startsPage = placed.length > 0 && breakBefore === 'page';
    if (!startsPage && !overflows()) return put(node);

    const canBreak = !startsPage && canBreakInside(node);
    node.remove();
    if (startsPage) {
      turnPage();
      place(node);
    } else if (canBreak) {
      enter(node);
      placeChildren(node);
      open.pop();
    } else if (breakBefore === 'avoid' && open.length === 0 && !mayStandAlone) {
      endEarlier();
      place(node, true);
    } else {
      if (placed.length > 0) turnPage();
      put(node);
    }
  }

  function placeChildren(parent: Element) {
    const children = [...parent.childNodes].filter((child) => !(child instanceof Element && child.matches(REPEATED)));
    for (const child of children) place(child);
  }

  placeChildren(content);
  shrinkToFit();
}
