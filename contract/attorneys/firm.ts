import type { LegalFeeTax } from './legal-fee-tax.ts';
import type { CustomFirmRole } from './practice-roles.ts';

export interface FirmClient {
  clientId: string;
  displayName?: string | undefined;
  /** Some rows carry this in place of `displayName`. */
  name?: string;
  clientKind?: 'person' | 'org' | undefined;
  phone?: string | undefined;
  email?: string | undefined;
  kycStatus?: 'unknown' | 'pending' | 'verified' | 'rejected' | undefined;
  portalEnabled?: boolean | undefined;
  contactPersonName?: string | undefined;
  notes?: string | undefined;
  tin?: string | undefined;
  crmContactId?: string | undefined;
}

/** Anyone on a case who is not the firm's client. */
export interface Party {
  partyId: string;
  name?: string | undefined;
  displayName?: string;
  kind?: 'person' | 'org' | undefined;
  phone?: string | undefined;
  email?: string | undefined;
  tin?: string | undefined;
  nationalId?: string | undefined;
  notes?: string | undefined;
  role?: string;
  partyRole?: string;
}

export const SERVICE_CATEGORIES = [
  'litigation',
  'compliance',
  'advisory',
  'corporate',
  'conveyancing',
  'other',
] as const;

export interface ServiceType {
  serviceTypeId: string;
  name: string;
  category?: (typeof SERVICE_CATEGORIES)[number] | undefined;
  /** The progress steps that a new case of this type starts with. */
  milestoneTemplate?: string[] | undefined;
}

/** A case status, a kind of proceeding or a party role: built in (`standard`), or the firm's own. */
export interface FirmTerm {
  key: string;
  label: string;
  standard?: boolean;
  /** A status that ends the case. */
  closes?: boolean | undefined;
}

export interface NotificationRule {
  enabled: boolean;
  channels: string[];
  offsets?: string[] | undefined;
}

export const REMINDER_OFFSETS = ['T-7d', 'T-3d', 'T-1d', 'T-2h', 'T-0d'] as const;

/** What a firm gets until it saves its own. */
export const DEFAULT_NOTIFICATIONS = {
  hearing_reminder: { enabled: true, channels: ['sms', 'email'], offsets: ['T-7d', 'T-1d'] },
  filing_deadline_reminder: { enabled: true, channels: ['sms', 'email'], offsets: ['T-3d', 'T-1d'] },
  compliance_reminder: { enabled: true, channels: ['sms', 'email'], offsets: ['T-7d', 'T-1d'] },
  appointment_reminder: { enabled: true, channels: ['sms', 'email'], offsets: ['T-1d', 'T-2h'] },
  appointment_assigned: { enabled: true, channels: ['whatsapp', 'email'] },
  payment_link: { enabled: true, channels: ['sms', 'email'] },
  portal_invite: { enabled: true, channels: ['sms', 'email'] },
} satisfies Record<string, NotificationRule>;

export type NotificationKind = keyof typeof DEFAULT_NOTIFICATIONS;

export interface FirmSettings {
  tenantId?: string;
  barCountry?: string | undefined;
  defaultCurrency?: string | undefined;
  letterhead?: string | undefined;
  notificationDefaults?: Record<string, NotificationRule> | undefined;
  /** The firm's own rates of tax on its fees. */
  tax?: Partial<LegalFeeTax>;
  legalInquiryWhatsapp?: string | undefined;
  /** The units that the practice runs; all of them when absent. */
  enabledScope?: string[] | undefined;
  scopeUnitMeta?: Record<string, { labelEn: string; labelSw: string; sortOrder: number }> | undefined;
  customRoles?: CustomFirmRole[] | undefined;
}

export function notificationRule(settings: FirmSettings, kind: NotificationKind): NotificationRule {
  return settings.notificationDefaults?.[kind] ?? DEFAULT_NOTIFICATIONS[kind];
}

export interface CourtPack {
  countryCode: string;
  courtLevels: string[];
  divisions: string[];
  registries: string[];
  sampleCourtNames: string[];
  institutions: string[];
}

/** Why a name was matched, as the server words it in English, with its Swahili. */
export const CONFLICT_REASONS = {
  'Same name': 'Jina lilelile',
  'Same TIN': 'TIN ileile',
  'Same phone': 'Simu ileile',
  'Names are alike': 'Majina yanafanana',
  'Opposes a client of the firm': 'Anapingana na mteja wa kampuni',
  'Screened for a running case': 'Alikaguliwa kwa ajili ya shauri linaloendelea',
  'Named in the title of a running case': 'Ametajwa kwenye kichwa cha shauri linaloendelea',
};

export interface ConflictMatch {
  displayName?: string | undefined;
  name?: string;
  type?: string;
  strength?: string;
  reasons?: string[];
}

export interface ConflictCheck {
  conflictCheckId: string;
  /** `blocked` or `potential`; anything else is clear. */
  result?: string;
  status?: string;
  query?: string | { name?: string | undefined; phone?: string | undefined; tin?: string | undefined };
  searchText?: string;
  subject?: string;
  matches?: ConflictMatch[];
  dispositionNotes?: string | undefined;
  createdAt?: string;
  checkedAt?: string;
}

/** How a message with a link to the client's portal fared. */
export interface ProgressLink {
  channels?: { channel: string; ok: boolean; deliveryStatus?: string }[];
  reason?: string;
}
