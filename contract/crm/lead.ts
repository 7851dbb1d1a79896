import type { Person } from './contact.ts';

export const LEAD_STATUSES = ['lead', 'qualified', 'proposal', 'negotiation', 'won', 'lost'] as const;

export type LeadStatus = (typeof LEAD_STATUSES)[number];

export interface Lead extends Person {
  leadId: string;
  leadNumber: string;
  source: string;
  status: LeadStatus;
}
