import { type Result, succeed } from '#core/requests/request.ts';
import { fingerprint } from '#core/saves/fingerprint.ts';
import { createSave } from '#core/saves/save.ts';
import { findUnanswered, forgetUnanswered, keepUnanswered } from '#core/saves/unanswered.ts';
import { tenantId } from '#core/session/session-store.ts';
import { createFormSave, createTypedSave, type SubmitOutcome, wentThrough } from './form-save.ts';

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

interface StoredMessageOptions<Content, Stored> {
  create: (content: Content) => Promise<Result<Stored>>;
  change: (stored: Stored, content: Content) => Promise<Result<Stored>>;
  idOf: (stored: Stored) => string;
  /** What an earlier form or page has stored of the same `content`. */
  find: (id: string, content: Content) => Result<Stored> | Promise<Result<Stored>>;
  /** What the screen was opened to edit. */
  first?: Stored | undefined;
}

/**
 * For what is stored by one request and sent or published by the next. A correction changes what is stored, so that only
 * what is on screen goes out; once that has gone, it says so, and the next press makes another. Each of the two has a save
 * of its own: as parts of the form's, the earlier text would be sent before the corrected one.
 */
export function createStoredMessage<Content, Stored>({
  create,
  change,
  idOf,
  find,
  first,
}: StoredMessageOptions<Content, Stored>) {
  const createOnce = createTypedSave(create);
  const sending = createSave();
  let stored = first;
  let print = '';

  async function store(content: Content, staysDraft = false): Promise<Result<Stored> | string> {
    const next = fingerprint([tenantId(), content]);
    const earlier = stored === undefined && (await findUnanswered(next));
    if (earlier) {
      const found = await find(earlier, content);
      if (found.ok) [stored, print] = [found.data, next];
      else if (found.status !== 404) return found;
      else forgetUnanswered(earlier);
    }
    if (stored !== undefined && next === print && !staysDraft) return succeed(stored);
    print = '';
    // Somebody may have deleted the draft of an earlier try.
    let result = stored === undefined ? undefined : await change(stored, content);
    if (!result || (result.status === 404 && stored !== first)) {
      const created = await createOnce(content);
      result = created.result;
      // The reply to the first try was lost, and what it has stored is to be corrected.
      if (result.ok && created.warning) result = await change((stored = result.data), content);
    }
    if (result.ok) [stored, print] = [result.data, next];
    else if (TOO_LATE.includes(result.data.error ?? '')) {
      if (stored) forgetUnanswered(idOf(stored));
      stored = undefined;
      return wentThrough();
    }
    return result;
  }

  return {
    /** When the message `staysDraft`, the server is asked whether an earlier try has gone out. */
    store,
    async send<Reply>(request: () => Promise<Result<Reply>>): Promise<Result<Reply>> {
      const id = stored && idOf(stored);
      if (id) await keepUnanswered(print, id);
      const sent = await sending.attempt(request, { press: 'new' });
      if (id && sending.state() !== 'in doubt') forgetUnanswered(id);
      // Somebody has deleted it since: the next press makes another.
      if (!sent.ok && sent.status === 404 && stored !== first) stored = undefined;
      return sent;
    },
    /** An earlier try may have gone out: the correction is stored before the screen asks whether to send it. */
    isTriedBefore: () => stored !== undefined && stored !== first,
  };
}
