import { signal } from '@preact/signals';

export interface Lead {
  leadId: string;
  fullName?: string;
  company?: string;
  email?: string;
  phone?: string;
  status?: string;
}

/** What the SMS history needs of the CRM's view of a lead. */
export interface LeadView {
  samePhone(first: string, second: string): boolean;
  /** Nothing at the last stage. */
  nextStatus(status: string | undefined): string | null | undefined;
  stageLabel(status: string | undefined): string;
  noteSend(send: {
    leadId: string;
    phone?: string;
    channel: 'sms';
    summary: string;
    autopromote: boolean;
  }): Promise<unknown>;
  open(person: { kind: 'lead'; id: string; name?: string } & Omit<Lead, 'leadId' | 'fullName'>): unknown;
}

/** Empty on a page without the CRM; the history then shows no lead bar. */
export const leadView = signal<LeadView>();
