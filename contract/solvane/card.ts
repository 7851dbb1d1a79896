/*
 * Describes cards, their settings and their admissions, and judges a card at the gate.
 * `gateReportOf` takes a roster entry and the signature that was read, answers through
 * `cardlessReport` when the entry is absent or the signatures differ, and otherwise lets
 * `verdictOf` compare the persons. Nothing here records an admission, so `admitted` must be
 * current before an entry is judged.
 */
import { type CardRead, formatCardNumber } from './card-number.ts';

/**
 * The empty string is what `contributionCardType` gives for payments that earn no card.
 */
export type CardType = 'single' | 'double' | '';
export type CardChannel = 'whatsapp' | 'sms';
export type FamilySide = 'bibi' | 'bwana' | 'other';

/** A card as a gate keeps it. A family card's holder stands in `companionName`. */
export interface RosterEntry {
  guestId: string;
  cardNumber: string;
  signature?: string;
  type?: CardType;
  persons?: number;
  admitted?: number;
  displayName: string;
  phone?: string;
  companionName?: string;
  companionPhone?: string;
  shortNo?: number | null;
  amountPaidTzs?: number;
  guestGroup?: string;
  kind?: 'family';
}

/**
 * Makes `persons` required where the roster leaves it optional. A `Card` still fits wherever a
 * `RosterEntry` is wanted.
 */
export interface Card extends RosterEntry {
  cardNumberDisplay: string;
  link: string;
  persons: number;
  holderName?: string;
  side?: FamilySide;
  notes?: string;
  sentAt?: string;
  /** The channels joined by `+`, `sending`, or a word that begins with `failed`. */
  sentChannel?: string;
  eventTitle?: string;
  eventDate?: string;
  venue?: string;
  /** The class that was set by hand; `auto` follows the payments. */
  typeChoice?: CardTypeChoice;
  invitationLink?: string;
}

export type CardTypeChoice = 'auto' | 'single' | 'double' | 'none';

/**
 * All four fields are required, so an edit of one must carry the other three too.
 */
export interface CardEdit {
  typeChoice: CardTypeChoice;
  shortNo: number | null;
  companionName: string;
  companionPhone: string;
}

export interface FamilyCardInput {
  displayName: string;
  persons: number;
  holderName: string;
  phone: string;
  notes: string;
  side: FamilySide;
}

export interface CardSettings {
  /** Whether cards go out by themselves in the card days. */
  auto?: boolean;
  channels?: CardChannel[];
  /** When the card days open, where that is not three days before the event. */
  startAt?: string;
  arrivalDate?: string;
  arrivalTime?: string;
}

export interface SmsAllProgress {
  running: boolean;
  sent: number;
  total: number;
  failed: number;
  left: number;
}

export interface CardStatus {
  settings?: CardSettings;
  season?: { daysLeft: number; active: boolean; opensAt: string };
  smsAll?: SmsAllProgress;
  sample?: { text: string; length: number };
  hasPhoto?: boolean;
  photoStyle?: string;
}

export type ChannelOutcomes = Partial<Record<CardChannel, { ok: boolean; error?: string }>>;
/**
 * The guest's channels lie at the top level and the companion's one level down, as in `{ sms: {
 * ok: true }, companion: { sms: { ok: false } } }`.
 */
export type SendOutcome = ChannelOutcomes & { companion?: ChannelOutcomes };

export interface Admission {
  cardNumber: string;
  persons: number;
  method: CardRead['source'];
  /**
   * The reply to a sync names its results by this id, so the admissions in one batch need
   * different ones.
   */
  clientId: string;
  scannedAt: string;
  deviceLabel?: string;
  override?: boolean;
}

export interface GateReport {
  /**
   * `gateReportOf` does not give `no_roster`: to it a missing roster and a missing entry are both
   * `undefined`, so its caller must tell them apart.
   */
  result: 'admit' | 'partial' | 'used' | 'no_card' | 'not_found' | 'no_roster' | 'forged';
  card?: RosterEntry & Pick<Card, 'cardNumberDisplay' | 'holderName'>;
  allowedPersons: number;
  admittedPersons: number;
  remainingPersons: number;
  checkins?: Partial<Admission>[];
  offline?: boolean;
  source?: CardRead['source'];
}

export function cardlessReport(result: GateReport['result']): GateReport {
  return { result, allowedPersons: 0, admittedPersons: 0, remainingPersons: 0, checkins: [] };
}

function verdictOf(allowed: number, admitted: number): GateReport['result'] {
  // Must come first, since 0 admitted of 0 would otherwise count as `used`. A card for 2 gives
  // `admit` at 0, `partial` at 1 and `used` from 2 up.
  if (allowed === 0) return 'no_card';
  if (admitted >= allowed) return 'used';
  return admitted > 0 ? 'partial' : 'admit';
}

/** The server and a gate without a network judge a card alike. */
export function gateReportOf(entry: RosterEntry | undefined, signature?: string): GateReport {
  if (!entry) return cardlessReport('not_found');
  // A card read by its number brings no signature, so the two are compared only where both exist.
  if (signature && entry.signature && signature !== entry.signature) return cardlessReport('forged');
  const { persons = 0, admitted = 0 } = entry;
  // Set after the spread below, so it also replaces a `holderName` that a full `Card` brings. For
  // other cards it is undefined, as `companionName` is then a companion.
  const holderName = entry.kind === 'family' ? entry.companionName : undefined;
  return {
    result: verdictOf(persons, admitted),
    card: { ...entry, cardNumberDisplay: formatCardNumber(entry.cardNumber), holderName },
    allowedPersons: persons,
    admittedPersons: admitted,
    remainingPersons: Math.max(0, persons - admitted),
    checkins: [],
  };
}

export interface Attendance {
  totals: Record<'attendedPersons' | 'allowedPersons' | 'cards' | 'cardsCame' | 'cardsPartial' | 'cardsAbsent', number>;
  rows: (Pick<RosterEntry, 'guestId' | 'displayName' | 'shortNo' | 'kind'> & { attended: number; allowed: number })[];
}

export interface CardList {
  title: string;
  subtitle?: string;
  rows: (Pick<RosterEntry, 'shortNo' | 'type' | 'phone'> & {
    fullName: string;
    companion?: string;
    cardNumber?: string;
  })[];
  families?: { label: string; persons: number; holder?: string; cardNumber: string }[];
}
