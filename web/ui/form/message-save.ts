import { type Result, succeed } from '#core/requests/request.ts';
import { fingerprint } from '#core/saves/fingerprint.ts';
import { createSave } from '#core/saves/save.ts';
import { SAME_SAVE_FOR_MS } from '#core/saves/write.ts';
import { tenantId } from '#core/session/session-store.ts';
import { UNANSWERED_KEY } from '#core/storage/company-copies.ts';
import { readForTab, writeForTab } from '#core/storage/storage.ts';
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

/** What may have gone out without a reply, for whoever closes the form or reloads the page, and sends the same again. */
let unanswered: { print: string; stored: unknown; at: number }[] = JSON.parse(readForTab(UNANSWERED_KEY) ?? '[]');

interface StoredMessageOptions<Content, Stored> {
  create: (content: Content) => Promise<Result<Stored>>;
  change: (stored: Stored, content: Content) => Promise<Result<Stored>>;
  /** What the screen was opened to edit. */
  first?: Stored | undefined;
}

/**
 * For what is stored by one request and sent or published by the next. A correction changes what is stored, so that only
 * what is on screen goes out; once that has gone, it says so, and the next press makes another. Each of the two has a save
 * of its own: as parts of the form's, the earlier text would be sent before the corrected one.
 */
export function createStoredMessage<Content, Stored>({ create, change, first }: StoredMessageOptions<Content, Stored>) {
  const createOnce = createTypedSave(create);
  const sending = createSave();
  let stored = first;
  let print = '';

  function forgetUnanswered() {
    unanswered = unanswered.filter((one) => one.stored !== stored);
  }

  async function store(content: Content, staysDraft = false): Promise<Result<Stored> | string> {
    const next = fingerprint([tenantId(), content]);
    const recent = unanswered.filter(({ at }) => Date.now() - at < SAME_SAVE_FOR_MS);
    const earlier = stored === undefined && recent.find((one) => one.print === next);
    if (earlier) [stored, print] = [earlier.stored as Stored, next];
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
      forgetUnanswered();
      stored = undefined;
      return wentThrough();
    }
    return result;
  }

  return {
    /** When the message `staysDraft`, the server is asked whether an earlier try has gone out. */
    store,
    async send<Reply>(request: () => Promise<Result<Reply>>): Promise<Result<Reply>> {
      const sent = await sending.attempt(request, { press: 'new' });
      forgetUnanswered();
      if (sending.state() === 'in doubt') unanswered.push({ print, stored, at: Date.now() });
      writeForTab(UNANSWERED_KEY, JSON.stringify(unanswered));
      return sent;
    },
    /** An earlier try may have gone out: the correction is stored before the screen asks whether to send it. */
    isTriedBefore: () => stored !== undefined && stored !== first,
  };
}
