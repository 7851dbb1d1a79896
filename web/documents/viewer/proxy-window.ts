/*
 * Stands in for a window object over a `View`. Its getters read the view at the moment of access,
 * and changes of address go through `view.navigate`, so callers follow the overlay's current
 * state.
 */
import type { View } from './view-state.ts';

const ignore = () => {};

/** What a caller gets in place of a new window when its document is shown in the overlay. */
export function makeProxyWindow(view: View) {
  const go = (address: string) => void view.navigate(address);
  const address = {
    get href() {
      return view.currentUrl;
    },
    set href(next) {
      go(next);
    },
    replace: go,
    assign: go,
    reload: ignore,
    toString: () => view.currentUrl,
  };

  return {
    vexlaDocViewer: view,
    opener: null,
    name: '',
    get closed() {
      return view.destroyed;
    },
    get document() {
      return view.frame.contentDocument;
    },
    get location(): typeof address {
      return address;
    },
    // Callers may assign a string or the location object itself; `String` turns the latter into
    // the current address through its `toString`.
    set location(next: string | typeof address) {
      go(String(next));
    },
    focus: () => view.frame.contentWindow?.focus(),
    print: () => void view.print(),
    close: view.close,
    blur: ignore,
    postMessage: ignore,
    addEventListener: ignore,
    removeEventListener: ignore,
  };
}

export type ProxyWindow = ReturnType<typeof makeProxyWindow>;
