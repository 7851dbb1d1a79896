import {
  readChoice,
  readStored,
  readStoredJson,
  storedKeys,
  writeForTab,
  writeStored,
  writeStoredJson,
} from './storage.ts';

const OWNER_KEY = 'vexla-copies-of';

// Kept for a tab alone, the next two only on a page for everybody.
export const FAILED_SAVES_KEY = 'vexla-failed-saves';
export const UNANSWERED_KEY = 'vexla-sent-unanswered';
export const LEAD_NUMBERS_KEY = 'vexla-lead-numbers';
/** From an older release. */
export const FORMER_MESSAGES_KEY = 'vexla-unanswered';
export const FORMER_SENDS_KEY = 'vexla-unanswered-sends';

const TAB_KEYS = [LEAD_NUMBERS_KEY, FAILED_SAVES_KEY, UNANSWERED_KEY, FORMER_MESSAGES_KEY, FORMER_SENDS_KEY];

/**
 * Records that the server holds too, kept on the device so that they show at once or without a network. All of them
 * belong to the one person who is signed in. Whatever is kept of a company's records has its place in this list.
 */
const COPY_PREFIXES = [
  'mf_address:',
  'mf_inst_name:',
  'mf_license:',
  'solvane.gate.counts:',
  'solvane.gate.event:',
  'solvane.gate.roster:',
  'vexla-att-recent-file:',
  'vexla-branches:',
  'vexla-chat-conversations:',
  'vexla-chat-members:',
  'vexla-chat-messages:',
  'vexla-chat-presence:',
  'vexla-chat-sign-ins:',
  'vexla-crushing-usage:',
  'vexla-fm-store:',
  'vexla-mfg-locations:',
  'vexla-projects:',
  'vexla-setting-',
  'vexla-tw-customfields-',
  'vexla-tw-deps-',
  'vexla-tw-projects-',
  'vexla-tw-taskdetails-',
  'vexla-tw-taskfields-',
  'vexla-tw-tasks-',
  'vexla-tw-time-',
  'vexla-warehouses:',
  'vexla_company_name',
  'vexla_sm_stats_',
] as const;

export type CopyPrefix = (typeof COPY_PREFIXES)[number];

type Row = Record<string, unknown>;

/** In this tab, or last. */
const isChosen = (id: unknown, key: string) => id === readChoice(key) || id === readStored(key);

/** Rows that are on this device alone, or that a choice made here refers to. */
const LASTING_ROWS: Partial<Record<CopyPrefix, (row: Row, company: string) => boolean>> = {
  'vexla-chat-conversations:': ({ lastPosition }) => lastPosition === undefined,
  'vexla-chat-messages:': ({ position, sending }) => !position || Boolean(sending),
  'vexla-mfg-locations:': ({ id }, company) => isChosen(id, `vexla-mfg-loc:${company}`),
  'vexla-warehouses:': ({ warehouseId }, company) => isChosen(warehouseId, `activeWarehouse:${company}`),
};

/** Marks by which an older release says that the copy holds changes which the server has not heard of. */
const UNSENT_MARKS: Partial<Record<CopyPrefix, string>> = {
  'vexla-fm-store:': 'vexla-blob-dirty:fm-blob:',
  'vexla-mfg-locations:': 'vexla-blob-dirty:mfg-locations:',
};

function isOnlyHere(prefix: CopyPrefix, company: string): boolean {
  // The demo company's farm never leaves the device.
  if (prefix === 'vexla-fm-store:' && company === 'tenant-demo') return true;
  const mark = UNSENT_MARKS[prefix];
  return mark !== undefined && readStored(mark + company) !== null;
}

/** Leaves what is no copy. */
export function eraseCopy(key: string): void {
  const prefix = COPY_PREFIXES.find((start) => key.startsWith(start));
  const company = key.slice(prefix?.length);
  if (!prefix || isOnlyHere(prefix, company)) return;
  const lasts = LASTING_ROWS[prefix];
  const rows = lasts && readStoredJson<Row[]>(key);
  const left = Array.isArray(rows) ? rows.filter((row) => lasts?.(row, company)) : [];
  if (left.length > 0) writeStoredJson(key, left);
  else writeStored(key, null);
}

function eraseAll(): void {
  for (const key of storedKeys()) eraseCopy(key);
  // The first is the assistant's conversation.
  for (const key of ['vexla-ai-session', ...TAB_KEYS]) writeForTab(key, null);
}

/** On sign-out. Pages that are still open in other tabs then write no more of them. */
export function eraseCompanyCopies(): void {
  writeStored(OWNER_KEY, null);
  eraseAll();
}

interface Member {
  tenantId: string;
  userId: string;
}

const markOf = (member: Member | null) => member && `${member.tenantId}:${member.userId}`;

/**
 * Takes the copies over for whoever is signed in now. What somebody else has left is erased first; who only switches to
 * another of their companies keeps them, since other tabs may still work in the former one.
 */
export function claimCompanyCopies(member: Member | null, after: 'sign-in' | 'switch' | 'check' = 'check'): void {
  const mark = markOf(member);
  const former = readStored(OWNER_KEY);
  if (!mark || mark === former) return;
  // Copies without an owner come from before there were any, and a session that is going on may keep them.
  if (after === 'sign-in' || (after === 'check' && former)) eraseAll();
  writeStored(OWNER_KEY, mark);
}

/** False for a page that is still open after its member has signed out, or somebody else has signed in. */
export const ownsCompanyCopies = (member: Member | null) => member !== null && markOf(member) === readStored(OWNER_KEY);
