import { signal } from '@preact/signals';

/** What the SMS history needs of the CRM's view of a lead. */
export interface LeadView {
  samePhone(first: string, second: string): boolean;
  /** Nothing at the last stage. */
  nextStatus(status: string): string | null | undefined;
  stageLabel(status: string): string;
  noteSend(send: {
    leadId: string;
    phone?: string;
    channel: 'sms';
    summary: string;
    autopromote: boolean;
  }): Promise<unknown>;
  /** Shows the history of whoever has this address. */
  openByEmail(email: string, known?: { name: string; phone: string }): unknown;
  open(
    person: { kind: 'lead'; id: string; name?: string } & {
      company?: string;
      email?: string;
      phone?: string;
      status: string;
      onChanged?: () => unknown;
    },
  ): unknown;
}

/** Empty on a page without the CRM; the history then shows no lead bar. */
export const leadView = signal<LeadView>();
