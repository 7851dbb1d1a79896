/*
 * Carries a card from reading to admission, online or not. Camera, list and form all lead to one
 * check, which asks the server and falls back on the roster of this device; admitting then works
 * on the card of the verdict shown. The reading in hand serves as a token: every answer that
 * arrives late is compared with it, so that it cannot overwrite the next guest's screen.
 * Admissions without an answer go into the device's queue, to be sent later.
 */
import { signal } from '@preact/signals';
import { MINUTE_MS } from '#contract/durations.ts';
import { cardLinkPath, type CardRead, digitsOf, parseCard } from '#contract/solvane/card-number.ts';
import { type Admission, cardlessReport, type GateReport, type RosterEntry } from '#contract/solvane/card.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, type Result } from '#core/requests/request.ts';
import { randomUuid } from '#core/uuid.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { eventData, signed } from '../event-data.ts';
import { deviceLabel, offlineReport, pickCards, queue, roster } from './device-roster.ts';
import type { CameraState } from './gate-camera.tsx';
import { entryKind, findCards, isWorthLookingUp, shapeEntry } from './gate-entry.ts';
import type { Verdict } from './verdict-panel.tsx';

const LOOK_UP_MS = 200;
const NEXT_CARD_MS = 1500;
/** A hall's network may hang for minutes; the queue at the door cannot. For a while after it did, less is waited. */
const PATIENCE_MS = 8000;
const HURRIED_MS = 2000;

/**
 * A refusal to admit may carry a fresh report on the card; this tells it from other error data.
 */
const isReport = (value: unknown): value is GateReport =>
  typeof value === 'object' && value !== null && 'result' in value;

const confirmOverride = () =>
  vxConfirm(
    lang(
      'This card is used / not valid. Admit anyway? (It is recorded.)',
      'Kadi hii imeshatumika / hairuhusiwi. Ruhusu hata hivyo? (Itaandikwa.)',
    ),
    { danger: true },
  );

/** What the gate screen shows and does, from reading a card to admitting its people. */
export function createGateSession(eventId: string, focusEntry: () => void) {
  const params = { eventId };
  const entry = signal('');
  const matches = signal<RosterEntry[]>();
  const verdict = signal<Verdict>();
  const camera = signal<CameraState>('off');
  // Compared by identity, so even a second reading of the same card makes the first one outdated.
  let current: CardRead | undefined;
  // Holds either the delayed look-up or the move to the next card. Checking, typing and submitting
  // clear it, so the camera does not come on while someone types.
  let timer: ReturnType<typeof setTimeout> | undefined;
  // Zero stands for no recent failure and makes the difference below huge, which selects the
  // longer patience.
  let hungAt = 0;

  const lookUp = () => pickCards(eventId, (all) => findCards(all, entry.value));

  /** Answers nothing where the server did not: a hall's sign-in page or a broken proxy is no reply of its own. */
  async function ask<Reply>(send: (signal: AbortSignal) => Promise<Result<Reply>>): Promise<Result<Reply> | undefined> {
    if (!navigator.onLine) return undefined;
    // After an unanswered request, those of the next minute wait 2 seconds instead of 8. One real
    // answer, even a refusal, restores the 8.
    const reply = await send(AbortSignal.timeout(Date.now() - hungAt < MINUTE_MS ? HURRIED_MS : PATIENCE_MS));
    const isUnanswered = !reply.ok && isNetworkFailure(reply);
    hungAt = isUnanswered ? Date.now() : 0;
    return isUnanswered ? undefined : reply;
  }

  async function verify(read: CardRead): Promise<GateReport> {
    // An unknown easy number has no card number to look up on the device, so offline it ends as
    // not found.
    if (!navigator.onLine)
      return read.cardNumber ? offlineReport(eventId, read) : { ...cardlessReport('not_found'), offline: true };
    // The most complete form wins: the code as read, then number with signature, then the bare
    // number.
    const code = read.code ?? (read.signature ? cardLinkPath(read.cardNumber, read.signature) : read.cardNumber);
    const hasWaiting = (number?: string) => queue.list(eventId).some(({ cardNumber }) => cardNumber === number);
    // Looked at before and after the request, because a sync may empty the queue while the server
    // is answering with an older count.
    const wasAhead = hasWaiting(read.cardNumber);
    const reply = await ask((signal) =>
      eventData.call('POST /solvane/events/:eventId/cards/verify', { params, body: signed({ code }), signal }),
    );
    // The server did not know of this card's admissions that wait here, or that were sent while it answered.
    const isAhead = wasAhead || hasWaiting(read.cardNumber);
    // A good reply is set aside when this device knows of more admissions. The roster's report
    // counts those in, so a card used here does not look unused.
    if (reply?.ok && !isAhead) return reply.data;
    if (reply && !reply.ok) toast(failureText(reply), 'error');
    return offlineReport(eventId, read);
  }

  async function check(read: CardRead): Promise<void> {
    clearTimeout(timer);
    current = read;
    camera.value = 'off';
    matches.value = undefined;
    verdict.value = { result: 'checking' };
    const report = await verify(read);
    // Typing, another card or a restarted camera has replaced the reading by now if the answer
    // came too late.
    if (current === read) verdict.value = report;
  }

  const pick = ({ cardNumber, shortNo }: RosterEntry) => check({ cardNumber, shortNo, source: 'manual' });

  /** A digit that is corrected within the number stays where it was typed. */
  function type(text: string, isAtEnd: boolean): void {
    clearTimeout(timer);
    // One card's verdict must not stand beside another's number.
    current = verdict.value = undefined;
    // Hyphens are put in only with the cursor at the end, as reshaping would move it away from a
    // correction in the middle.
    entry.value = isAtEnd ? shapeEntry(text) : text;
    timer = setTimeout(() => (matches.value = isWorthLookingUp(entry.value) ? lookUp() : undefined), LOOK_UP_MS);
  }

  async function submit(): Promise<void> {
    clearTimeout(timer);
    const kind = entryKind(entry.value);
    if (kind === 'person') {
      // Searches anew, because the delayed look-up may not have run yet. A single match is checked
      // at once; several stay listed for a choice.
      const [only, ...others] = (matches.value = lookUp());
      if (only && others.length === 0) await pick(only);
    } else if (kind === 'easy') {
      const code = digitsOf(entry.value);
      // The roster turns an easy number into its full card number, which also works offline. If it
      // is not there, the bare digits go to the server as the code.
      const known = roster.findShort(eventId, Number(code));
      await (known ? pick(known) : check({ cardNumber: '', code, source: 'manual' }));
    } else {
      const read = parseCard(entry.value);
      if (read) await check({ ...read, source: 'manual' });
      else
        toast(
          lang(
            'Not a valid card number — check the 11 digits, or type a name / phone.',
            'Namba si sahihi — angalia tarakimu 11, au andika jina / simu.',
          ),
          'error',
        );
    }
  }

  function switchCamera(state: CameraState): void {
    camera.value = state;
    if (state !== 'on') return;
    // Only turning the camera on clears the screen; switching it off or letting it idle leaves the
    // verdict standing.
    current = matches.value = verdict.value = undefined;
  }

  function finish(read: CardRead, admission: Admission, result: 'admitted' | 'queued'): void {
    // Counted before the check below, since the people went in even if the screen has moved on to
    // another card.
    roster.bump(eventId, admission.cardNumber, admission.persons);
    if (current !== read) return;
    verdict.value = { result };
    entry.value = '';
    // The next card is awaited the way this one came: typed cards return to the field, scanned
    // ones to the camera.
    timer = setTimeout(() => (read.source === 'manual' ? focusEntry() : switchCamera('on')), NEXT_CARD_MS);
  }

  async function admit(persons: number, isOverride: boolean): Promise<void> {
    // Taken before the confirmation and the request, so the admission stays with the card that was
    // on show at the tap.
    const [read, card] = [current, verdict.value && 'card' in verdict.value && verdict.value.card];
    if (!read || !card || (isOverride && !(await confirmOverride()))) return;
    // The same object is sent and, without an answer, queued, so both carry one clientId.
    const admission: Admission = {
      cardNumber: card.cardNumber,
      persons,
      method: read.source,
      clientId: randomUuid(),
      scannedAt: new Date().toISOString(),
      deviceLabel: deviceLabel.read() || undefined,
      override: isOverride || undefined,
    };
    const reply = await ask((signal) =>
      eventData.call('POST /solvane/events/:eventId/cards/admit', { params, body: signed(admission), signal }),
    );
    if (!reply) {
      // Without room in storage nothing is counted and the verdict stays, so the admission can be
      // tried again.
      if (queue.add(eventId, admission)) finish(read, admission, 'queued');
      else
        toast(
          lang('This device has no room to keep the admission.', 'Kifaa hiki hakina nafasi ya kuhifadhi ruhusa hii.'),
          'error',
        );
    } else if (reply.ok) finish(read, admission, 'admitted');
    else if (isReport(reply.data.report) && current === read) verdict.value = reply.data.report;
    else toast(failureText(reply), 'error');
  }

  return { entry, matches, verdict, camera, check, pick, type, submit, switchCamera, admit };
}
