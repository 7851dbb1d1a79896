import { lang } from '#core/language.ts';
import { fail, type Failure, NO_REPLY, readResult, type Result } from '#core/requests/request.ts';
import { fingerprint } from '#core/saves/fingerprint.ts';
import { createSave, type Press, type RecordRead } from '#core/saves/save.ts';
import { whileSaving } from '#core/saves/underway.ts';

/**
 * A request's result (`succeed(value)` where there is no request), a message that says why nothing was saved, or
 * nothing when the person backed out.
 */
export type SubmitOutcome<Saved> = Result<Saved> | string | undefined;

/** A `submit` answers this after a question that may have taken long: it is called again, on the record as it stands then. */
export const READ_AGAIN: Failure = { ok: false, status: 409, data: { error: 'outdated' } };

export interface FormAttempt<Values, Saved> {
  outcome: SubmitOutcome<Saved>;
  /** The values that the outcome is about. */
  sent: Values;
  /** Says so when those are earlier values than the ones on screen. */
  warning?: string;
  /** The record is to be read again, and the rest sent with what it then holds. */
  readsAgain?: boolean;
  /** What was saved holds somebody else's changes too. */
  hasTheirs?: boolean;
}

interface Sent<Values> {
  values: Values;
  read: RecordRead | undefined;
  button: unknown;
  /** Of the values and the button. */
  print: string;
}

export const wentThrough = () =>
  lang(
    'Your earlier save went through, without the changes you made after it.',
    'Ulichohifadhi awali kimehifadhiwa, bila mabadiliko uliyofanya baadaye.',
  );

const isSuccess = (outcome: SubmitOutcome<unknown>) => typeof outcome === 'object' && outcome.ok;

/**
 * Wraps a form's `submit`, so that pressing Save again after a lost reply books nothing twice. `pressed` says which button
 * was pressed. While an earlier save is finished, and after it, that is the earlier one's.
 */
export function createFormSave<Values, Saved>(
  submit: (values: Values) => SubmitOutcome<Saved> | Promise<SubmitOutcome<Saved>>,
  pressed: { current?: unknown } = {},
): (values: Values, read?: RecordRead) => Promise<FormAttempt<Values, Saved>> {
  const save = createSave();
  let last: Sent<Values> | undefined;

  async function send(sent: Sent<Values>, press: Press): Promise<FormAttempt<Values, Saved>> {
    last = sent;
    const outcome = await save.attempt(() => submit(sent.values), { press, read: sent.read });
    return { outcome, sent: sent.values, readsAgain: outcome === READ_AGAIN || save.state() === 'outdated' };
  }

  /** Submitting the earlier values sends only what is left of their save, and gives what the screen expects of it. */
  async function completeEarlier(earlier: Sent<Values>): Promise<FormAttempt<Values, Saved>> {
    pressed.current = earlier.button;
    // With the version of that time, so that an update that is left undoes no newer work.
    const { outcome, sent } = await send(earlier, 'rest');
    if (isSuccess(outcome)) return { outcome, sent, warning: wentThrough() };
    return { outcome: save.state() === 'in doubt' ? outcome : wentThrough(), sent };
  }

  return async (values, read) => {
    const button = pressed.current;
    const print = fingerprint([values, button]);
    const sent = { values, read, button, print };
    if (print === last?.print) return send(sent, 'again');
    if (!last || save.state() !== 'in doubt') return send(sent, 'new');
    const earlier = await save.settle();
    if (earlier.fate === 'unknown')
      return { outcome: earlier.reply ? await readResult<Saved>(earlier.reply) : NO_REPLY, sent: values };
    return earlier.fate === 'stored' ? completeEarlier(last) : send(sent, 'new');
  };
}

/** The same for what is typed and sent outside a form. `sent` is what went out: with a `warning`, an earlier text. */
export function createTypedSave<Values, Saved>(submit: (values: Values) => Promise<Result<Saved>>) {
  const save = createFormSave(submit);
  return async (values: Values): Promise<{ result: Result<Saved>; sent: Values; warning?: string | undefined }> => {
    const { outcome = NO_REPLY, sent, warning } = await whileSaving(() => save(values));
    return { result: typeof outcome === 'string' ? fail(outcome) : outcome, sent, warning };
  };
}
