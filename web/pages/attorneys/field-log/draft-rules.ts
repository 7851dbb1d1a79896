import type { Matter } from '#contract/attorneys/matter.ts';
import { fieldsOf } from '#contract/fields.ts';

const MOST_DRAFTS = 40;
const WORK = [
  'purpose',
  'findings',
  'actionsTaken',
  'nextSteps',
  'location',
  'institution',
  'minutes',
  'dictationNote',
] as const;
const TEXTS = [...WORK, 'draftId', 'clientId', 'matterId', 'kind', 'whenLocal', 'savedAt'] as const;

/** A log that waits on this device. Its task, position and files are not kept. */
export type LogDraft = Record<(typeof TEXTS)[number], string> & { billable: boolean; publishToClient: boolean };

/** A whole draft, made of whatever was stored or given. */
export function draftOf(source: unknown): LogDraft {
  const given: Record<string, unknown> = fieldsOf(source);
  const text = (name: (typeof TEXTS)[number]) => (typeof given[name] === 'string' ? given[name] : '');
  return {
    draftId: text('draftId'),
    clientId: text('clientId'),
    matterId: text('matterId'),
    kind: text('kind') || 'follow_up',
    purpose: text('purpose'),
    findings: text('findings'),
    actionsTaken: text('actionsTaken'),
    nextSteps: text('nextSteps'),
    location: text('location'),
    institution: text('institution'),
    whenLocal: text('whenLocal'),
    minutes: text('minutes'),
    dictationNote: text('dictationNote'),
    savedAt: text('savedAt'),
    billable: given.billable === true,
    publishToClient: given.publishToClient === true,
  };
}

const hasWork = (draft: LogDraft) => WORK.some((name) => draft[name].trim());

/** A store holds a list of drafts, or one bare draft. */
export function draftsIn(stored: unknown): LogDraft[] {
  const { drafts }: { drafts?: unknown } = fieldsOf(stored);
  return (Array.isArray(drafts) ? drafts : [stored]).map(draftOf).filter((draft) => draft.draftId && hasWork(draft));
}

/** A known draft keeps its place, a new one goes first, and one without work leaves. */
export function withDraft(drafts: readonly LogDraft[], draft: LogDraft): LogDraft[] {
  const place = drafts.findIndex(({ draftId }) => draftId === draft.draftId);
  return (place < 0 ? [draft, ...drafts] : drafts.with(place, draft)).filter(hasWork).slice(0, MOST_DRAFTS);
}

type Whose = Pick<LogDraft, 'clientId' | 'matterId'>;

/** What else changes with a client or a case: a case brings its client, and a client lets go of another one's case. */
export function keptTogether(
  { clientId, matterId }: Partial<Whose>,
  held: Whose,
  cases: readonly Pick<Matter, 'matterId' | 'clientId'>[] = [],
): Partial<Whose> {
  const owner = cases.find((one) => one.matterId === (matterId || held.matterId))?.clientId;
  if (!owner) return {};
  if (matterId) return { clientId: owner };
  return clientId && clientId !== owner ? { matterId: '' } : {};
}

export function draftSummaryTitle({ purpose, dictationNote }: LogDraft): string {
  const note = dictationNote.trim();
  return purpose.trim() || (note.length > 80 ? `${note.slice(0, 77)}…` : note);
}
