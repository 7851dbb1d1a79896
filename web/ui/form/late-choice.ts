import { isSame } from '#contract/same-value.ts';
import { type DrawnControl, editListeners } from './use-control.ts';

const valueOf = ({ props: { field, value } }: DrawnControl) => (field ? field.value : value);

/** One list may settle several boxes. Each choice waits for the one before, which would take it for an undone entry. */
let former: Promise<unknown> = Promise.resolve();

interface Edit {
  before: unknown;
  redo?: (() => unknown) | undefined;
  /** What is to stand. Else the value that the control has by the time of the choice. */
  value?: unknown;
}

const UNKNOWN = Symbol();

/**
 * Follows what is entered outside a picker's box, while a text that was left there waits for its list, or one is typed over
 * what was chosen. What the `others` hold now is to stand as well.
 */
export function followEdits(box: Element | null = null, others: readonly DrawnControl[] = []) {
  const isOwn = ({ frame }: DrawnControl) => frame.current?.contains(box);
  const held = others.filter((control) => !isOwn(control));
  const edits = new Map<DrawnControl, Edit>(
    held.map((control) => [control, { before: UNKNOWN, value: valueOf(control) }]),
  );

  function note(control: DrawnControl, redo?: () => unknown) {
    if (isOwn(control)) return;
    const { before } = edits.get(control) ?? { before: valueOf(control) };
    edits.delete(control);
    edits.set(control, { before, redo });
  }
  editListeners.add(note);
  const stop = () => void editListeners.delete(note);

  async function make(choice: () => unknown) {
    const entered = [...edits]
      .map(([control, edit]) => ({ control, value: valueOf(control), ...edit }))
      .filter(({ value, before }) => !isSame(value, before));
    choice();
    const isUndone = ({ control, value }: (typeof entered)[number]) => !isSame(valueOf(control), value);
    const undone = new Set(entered.filter(isUndone));
    // At once, or it would change under the cursor.
    for (const { control, value } of undone) if (control.props.field) control.props.field.value = value;
    // The form's rules know of the choice only once they are drawn with it, as does a control without a field.
    await Promise.resolve();
    for (const edit of entered) {
      const { control, value, redo } = edit;
      if (!control.frame.current || (!undone.has(edit) && !isUndone(edit))) continue;
      if (redo) redo();
      else {
        if (control.props.field) control.props.field.value = value;
        control.props.onChange?.(value as never);
      }
    }
  }

  return {
    stop,

    /** Takes once more what was chosen before a slip in its name: whatever stood beside it stays. */
    chooseAgain(choice: () => unknown): Promise<void> {
      stop();
      return make(choice);
    },

    /** Makes the choice as if it had come in time: what was entered since stands, and the choice fills in the rest. */
    choose(choice: () => unknown): Promise<void> {
      stop();
      const made = former.then(() => make(choice));
      former = made.catch(() => {});
      return made;
    },
  };
}
