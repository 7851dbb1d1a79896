import { lang } from '#core/language.ts';
import { type Failure, NO_REPLY, type Result } from '#core/requests/request.ts';
import { fingerprint } from '#core/saves/fingerprint.ts';
import { createSave, type RecordVersion } from '#core/saves/save.ts';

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
  /** The record has changed since it was read for this save. */
  isOutdated?: boolean;
  /** What was saved holds somebody else's changes too. */
  hasTheirs?: boolean;
}

interface SaveOptions {
  /** Which button was pressed. */
  choice?: (() => unknown) | undefined;
  /** The form reads its record again before each attempt. */
  updatesAnew?: boolean;
}

const wentThrough = () =>
  lang(
    'Your earlier save went through, without the changes you made after it.',
    'Ulichohifadhi awali kimehifadhiwa, bila mabadiliko uliyofanya baadaye.',
  );

const isSuccess = (outcome: SubmitOutcome<unknown>) => typeof outcome === 'object' && outcome.ok;

/** Wraps a form's `submit`, so that pressing Save again after a lost reply books nothing twice. */
export function createFormSave<Values, Saved>(
  submit: (values: Values) => SubmitOutcome<Saved> | Promise<SubmitOutcome<Saved>>,
  { choice, updatesAnew }: SaveOptions = {},
): (values: Values, version?: RecordVersion) => Promise<FormAttempt<Values, Saved>> {
  const save = createSave({ updatesAnew });
  let last: { values: Values; print: string; version: RecordVersion | undefined } | undefined;

  async function send(
    values: Values,
    print: string,
    version: RecordVersion | undefined,
    completes = false,
  ): Promise<FormAttempt<Values, Saved>> {
    const isRepeat = print === last?.print;
    last = { values, print, version };
    const outcome = await save.attempt(() => submit(values), { isRepeat, version, completes });
    if (isSuccess(outcome)) save.finish();
    // The page may write something else at the same time, and that may be what was refused.
    return { outcome, sent: values, isOutdated: outcome === READ_AGAIN || (!isSuccess(outcome) && save.isOutdated()) };
  }

  /** Submitting the earlier values sends only what is left of their save, and gives what the screen expects of it. */
  async function completeEarlier({ values, print, version }: NonNullable<typeof last>) {
    // With the version of that time, so that an update that is left undoes no newer work.
    const attempt = { ...(await send(values, print, version, true)), isOutdated: false };
    if (isSuccess(attempt.outcome)) return { ...attempt, warning: wentThrough() };
    return save.isInDoubt() ? attempt : { ...attempt, outcome: wentThrough() };
  }

  return async (values, version) => {
    const print = fingerprint([values, choice?.()]);
    if (!last || !save.isInDoubt() || print === last.print) return send(values, print, version);
    const fate = await save.settle();
    if (fate === 'unknown') return { outcome: NO_REPLY, sent: values };
    return fate === 'stored' ? completeEarlier(last) : send(values, print, version);
  };
}
