import type { Person } from './contact.ts';

export const LEAD_STATUSES = ['lead', 'qualified', 'proposal', 'negotiation', 'won', 'lost'] as const;

export type LeadStatus = (typeof LEAD_STATUSES)[number];

/** What is learnt of a lead after it was added. `null` and an empty text clear a field. */
export interface LeadDetails {
  assignedToUserId?: string | undefined;
  expectedValue?: number | null | undefined;
  currencyCode?: string | undefined;
  /** In percent. */
  probability?: number | null | undefined;
  nextFollowUpAt?: string | undefined;
  address?: string | undefined;
  city?: string | undefined;
}

export interface Lead extends Person, LeadDetails {
  leadId: string;
  leadNumber: string;
  source: string;
  status: LeadStatus;
}

/** The older names under which a server may give a person's fields. */
export interface OlderNames {
  id?: string;
  displayName?: string;
  phone?: string;
  email?: string;
  followUpDate?: string;
  description?: string;
  stage?: string;
}
