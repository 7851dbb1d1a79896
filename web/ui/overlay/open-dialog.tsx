import { createContext, render, type ComponentChildren } from 'preact';
import { useContext, useLayoutEffect, useRef } from 'preact/hooks';
import { focusDialog, rememberFocus } from './focus.ts';
import { pushOverlay } from './overlay-stack.ts';

/** Closes the dialog at once, past any guard, with its outcome. */
export type CloseDialog<Outcome = void> = (outcome?: Outcome) => void;

type DrawDialog<Outcome> = (close: CloseDialog<Outcome>) => ComponentChildren;

/** Answers whether the dialog may be dismissed. */
type CloseGuard = () => boolean | Promise<boolean>;

interface DialogControls {
  /** Closes without an outcome, as Escape does, if every close guard agrees. */
  dismiss: () => void;
  /** Takes the dialog off the screen with everything typed in it kept. */
  hide: () => void;
  show: () => void;
  hideWhile: <Value>(work: Promise<Value>) => Promise<Value>;
  /** Also while it is hidden. What comes late for a dialog that was closed goes nowhere. */
  isOpen: () => boolean;
}

export interface DialogHandle<Outcome> extends DialogControls {
  outcome: Promise<Outcome | undefined>;
  close: CloseDialog<Outcome>;
}

const DialogContext = createContext<(DialogControls & { guards: Set<CloseGuard> }) | null>(null);

let openings = 0;
let opened = 0;

/** How many dialogs this page has opened so far, which tells whether the one that was asked for is there. */
export const countOpened = () => opened;

/**
 * Awaits what a dialog needs before it opens: its record, or its code. Resolves with undefined when another dialog has
 * been opened or asked for meanwhile, since this one would take that one's clicks.
 */
export async function forDialog<Needed>(needed: Promise<Needed>): Promise<Needed | undefined> {
  const opening = (openings += 1);
  const answer = await needed;
  return opening === openings ? answer : undefined;
}

/** The second click of a double click was meant for the dialog that the first has closed, not for what lies beneath. */
function ignoreSecondClick(event: MouseEvent) {
  if (event.detail > 1) {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}

/** Like `openDialog`, for an opener that must itself close, hide or show the dialog later. */
export function mountDialog<Outcome = void>(
  draw: DrawDialog<Outcome>,
  kind: 'dialog' | 'question' = 'dialog',
): DialogHandle<Outcome> {
  openings += 1;
  opened += 1;
  const element = document.createElement('div');
  element.className = `overlay-${kind}`;
  const guards = new Set<CloseGuard>();
  const restoreFocus = rememberFocus();
  let leaveScreen: (() => void) | undefined;
  let isClosed = false;
  let settle: CloseDialog<Outcome>;
  const outcome = new Promise<Outcome | undefined>((resolve) => (settle = resolve));

  function show() {
    if (isClosed || leaveScreen) return;
    element.hidden = false;
    // Moving the element reloads its frames, so it moves only when a later dialog would cover it.
    if (!element.isConnected || element.matches(':has(~ .overlay-dialog)')) {
      document.body.append(element);
    }
    const removeFromStack = pushOverlay({ element, kind, dismiss });
    leaveScreen = () => {
      removeFromStack();
      restoreFocus();
    };
    focusDialog(element);
  }

  function hide() {
    element.hidden = true;
    leaveScreen?.();
    leaveScreen = undefined;
  }

  function close(value?: Outcome) {
    if (isClosed) return;
    isClosed = true;
    hide();
    addEventListener('click', ignoreSecondClick, { capture: true, once: true });
    // The content may close itself while it is being drawn, so it is taken down just after.
    queueMicrotask(() => {
      render(null, element);
      element.remove();
      settle(value);
    });
  }

  async function closeIfAllowed() {
    for (const guard of guards) if (!(await guard())) return;
    close();
  }

  function dismiss() {
    void closeIfAllowed();
  }

  function hideWhile<Value>(work: Promise<Value>): Promise<Value> {
    hide();
    return work.finally(show);
  }

  const controls = { dismiss, hide, show, hideWhile, isOpen: () => !isClosed };
  const Content = () => <>{draw(close)}</>;
  show();
  try {
    render(
      <DialogContext.Provider value={{ ...controls, guards }}>
        <Content />
      </DialogContext.Provider>,
      element,
    );
  } catch (error) {
    close();
    throw error;
  }
  focusDialog(element);
  return { ...controls, outcome, close };
}

/**
 * Shows a `Dialog` or `Drawer` above everything else. Resolves with what was passed to `close`,
 * or with undefined when the user dismissed it. `draw` is a component: it may use hooks and signals.
 */
export function openDialog<Outcome = void>(draw: DrawDialog<Outcome>): Promise<Outcome | undefined> {
  return mountDialog(draw).outcome;
}

/** The controls of the dialog that the calling component stands in. */
export function useDialog(): DialogControls {
  const controls = useContext(DialogContext);
  if (!controls) throw new Error('A dialog must be opened with openDialog.');
  return controls;
}

/** Lets the calling component refuse a dismissal of its dialog. Outside a dialog it does nothing. */
export function useCloseGuard(guard: CloseGuard) {
  const guards = useContext(DialogContext)?.guards;
  const latest = useRef(guard);
  latest.current = guard;
  useLayoutEffect(() => {
    const ask = () => latest.current();
    guards?.add(ask);
    return () => void guards?.delete(ask);
  }, [guards]);
}
