import type { FamilyPot } from './family-pot.ts';
import type { StoredGuestGroup } from './guest.ts';
import type { Plan } from './plan.ts';

/** Always written back whole. An amount of 0, or none, means that it is not set. */
export interface EventSettings {
  guestGroups?: StoredGuestGroup[];
  familyPledgeAmountTzs?: number;
  familyPaidAmountTzs?: number;
  committeeMinPledgeTzs?: number;
  cardSingleFromTzs?: number | '';
  cardDoubleFromTzs?: number | '';
  maandalizi?: Partial<Plan>;
}

export interface EventDetails {
  title: string;
  coupleNames?: string;
  eventDate?: string;
  venue?: string;
  /** A listed kind, or the organiser's own words. */
  eventType?: string;
}

export interface FamilyEvent extends EventDetails {
  id: string;
  createdByUserId?: string;
  settings?: EventSettings;
  /** Names the event in the links of the public pages. */
  publicToken?: string;
}

export interface CollectedBreakdown {
  familiaTzs: number;
  committeeTzs: number;
  guestsTzs: number;
  byHolder?: { holders: { name: string; amountTzs: number }[]; unattributedTzs: number };
}

export interface EventSummary {
  familyPledge?: FamilyPot | undefined;
  collectedBreakdown?: CollectedBreakdown;
  familiaCount?: number;
}

export interface Expense {
  id: string;
  title: string;
  category?: string;
  amountTzs: number;
  paidAt?: string;
  notes?: string;
}

/** Where guests may send money. */
export interface PaymentOption {
  id: string;
  method: string;
  accountName: string;
  accountNumber: string;
}

/** What a guest reported on a public page. It counts only once approved. */
export interface Claim {
  id: string;
  kind: 'pledge' | 'payment';
  claimantName: string;
  phone: string;
  claimedAmountTzs: number;
  method?: string;
  reference?: string;
  notes?: string;
  status: 'pending' | 'approved' | 'rejected';
  createdAt: string;
}

export interface Call {
  id: string;
  guestId: string;
  guestName: string;
  phone: string;
  outcome: string;
  notes?: string;
  sessionId?: string;
  sessionFilter?: string;
  calledAt: string;
}

export interface ActivityDetail {
  actorName?: string;
  recordedByName?: string;
  title?: string;
  fullName?: string;
  label?: string;
  claimantName?: string;
  amountTzs?: number;
  claimedAmountTzs?: number;
  changes?: Record<string, { from?: unknown; to?: unknown }>;
  moved?: number;
  guestGroup?: string;
  decision?: string;
  reason?: string;
}

export interface ActivityEntry {
  action: string;
  userId?: string;
  createdAt?: string;
  detail?: ActivityDetail;
}

/** Whether the guest whom a write concerns was texted. */
export interface Notice {
  sent?: boolean;
  simulated?: boolean;
  reason?: 'no_reachable_phone' | 'send_failed';
}
