import { type Result, succeed } from '#core/requests/request.ts';
import { fingerprint } from '#core/saves/fingerprint.ts';
import { createFormSave, type SubmitOutcome, wentThrough } from '#ui/form/form-save.ts';

/**
 * For a form that sends one message. When it has gone out without the latest corrections, the form says so and keeps
 * them: the next press is another message.
 */
export function createMessageSave<Values, Sent>(send: (values: Values) => Promise<SubmitOutcome<Sent>>) {
  const save = createFormSave(send);
  return async (values: Values): Promise<SubmitOutcome<Sent>> => {
    const { outcome, warning } = await save(values);
    return warning ?? outcome;
  };
}

/** The codes of refusals to change what has gone out. */
const TOO_LATE = ['already_sent', 'post_already_published'];

/**
 * For what is stored by one request and sent or published by the next. A correction changes what is stored, so that only
 * what is on screen goes out; once that has gone, it says so, and the next press makes another. Both requests go through
 * `askOnce`: as parts of the form's own save, the earlier text would be sent before the corrected one.
 */
export function createStoredMessage<Stored>(first?: Stored) {
  let stored = first;
  let print = '';

  const isOwn = () => stored !== undefined && stored !== first;

  async function store(
    content: unknown,
    write: (stored: Stored | undefined) => Promise<Result<Stored>>,
  ): Promise<Result<Stored> | string> {
    const next = fingerprint(content);
    if (stored && next === print) return succeed(stored);
    print = '';
    let result = await write(stored);
    // Somebody has deleted the draft of an earlier try.
    if (isOwn() && !result.ok && result.status === 404) result = await write((stored = undefined));
    if (result.ok) [stored, print] = [result.data, next];
    else if (stored && TOO_LATE.includes(result.data.error ?? '')) {
      stored = undefined;
      return wentThrough();
    }
    return result;
  }

  /** After an earlier try, which may have gone out, a screen stores the correction before it asks whether to send it. */
  return { store, isTriedBefore: isOwn };
}
