/** Handles a link inside the page, and leaves a click that asks for a new tab or window to the browser. */
export function onPlainClick(handle: () => unknown) {
  return (event: MouseEvent) => {
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    handle();
  };
}
