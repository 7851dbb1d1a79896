import { capitalise } from '#contract/wording.ts';
import type { AuditRecord } from '#server/platform/audit.ts';

type Words = readonly [english: string, swahili: string];

/** What the person did. The thing it was done to follows, so no Swahili verb has to agree with a noun. */
const DEEDS: Record<string, Words> = {
  created: ['Added', 'Ameongeza'],
  updated: ['Changed', 'Amebadilisha'],
  deleted: ['Deleted', 'Amefuta'],
  restored: ['Restored', 'Amerejesha'],
  reinstated: ['Reinstated', 'Amerudisha'],
  purged: ['Permanently deleted', 'Amefuta kabisa'],
  approved: ['Approved', 'Ameidhinisha'],
  sent: ['Sent', 'Ametuma'],
  cancelled: ['Cancelled', 'Ameghairi'],
  voided: ['Voided', 'Amebatilisha'],
  processed: ['Processed', 'Amechakata'],
  received: ['Received goods on', 'Amepokea bidhaa za'],
  invoiced: ['Recorded an invoice for', 'Amerekodi ankara ya'],
  paid: ['Recorded a payment on', 'Amerekodi malipo ya'],
  'partly paid': ['Recorded a part payment on', 'Amerekodi sehemu ya malipo ya'],
  repaid: ['Recorded a repayment on', 'Amerekodi marejesho ya'],
  'payment reversed': ['Reversed a payment on', 'Amebatilisha malipo ya'],
  'payments deleted': ['Deleted the payments on', 'Amefuta malipo ya'],
  correction_approved: ['Approved a correction to', 'Ameidhinisha marekebisho ya'],
  correction_rejected: ['Rejected a correction to', 'Amekataa marekebisho ya'],
  password_reset: ['Reset the password of', 'Ameweka upya nywila ya'],
  transferred: ['Handed over', 'Amekabidhi'],
  'portal link created': ['Made a portal link for', 'Ametengeneza kiungo cha tovuti cha'],
  'portal login created': ['Opened a portal login for', 'Amefungua akaunti ya'],
  'portal viewed': ['Viewed the portal of', 'Ametazama tovuti ya'],
  adjustment_in: ['Added stock of', 'Ameongeza stoki ya'],
  adjustment_out: ['Took out stock of', 'Amepunguza stoki ya'],
  transfer_in: ['Moved in stock of', 'Amehamishia stoki ya'],
  transfer_out: ['Moved out stock of', 'Amehamisha stoki ya'],
};

const THINGS: Record<string, Words> = {
  account: ['account', 'akaunti'],
  api_key: ['API key', 'ufunguo wa API'],
  backup: ['backup', 'nakala rudufu'],
  benefit_plan: ['benefit plan', 'mpango wa mafao'],
  bill: ['bill', 'bili'],
  branch: ['branch', 'tawi'],
  candidate: ['candidate', 'mwombaji'],
  category: ['category', 'kundi'],
  company: ['the company to', 'kampuni kwa'],
  contact: ['contact', 'anwani'],
  contacts: ['contacts', 'anwani'],
  contact_group: ['contact group', 'kundi la anwani'],
  credit_note: ['credit note', 'hati ya punguzo'],
  customer: ['customer', 'mteja'],
  customer_advance: ['customer advance', 'malipo ya awali'],
  debt_payment: ['a debt payment:', 'malipo ya deni:'],
  delivery_note: ['delivery note', 'hati ya kufikisha'],
  department: ['department', 'idara'],
  employee: ['employee', 'mfanyakazi'],
  estimate: ['quotation', 'nukuu'],
  expense: ['expense', 'matumizi'],
  expense_claim: ['expense claim', 'dai la matumizi'],
  gateway: ['the credentials of', 'vitambulisho vya'],
  goal: ['goal', 'lengo'],
  instalment_contract: ['contract', 'mkataba'],
  interview: ['an interview', 'usaili'],
  invoice: ['invoice', 'ankara'],
  item: ['item', 'bidhaa'],
  job: ['job', 'nafasi ya kazi'],
  job_title: ['job title', 'cheo'],
  journal_entry: ['journal entry', 'ingizo la jarida'],
  leave_request: ['leave request', 'ombi la likizo'],
  loan: ['the loan from', 'mkopo wa'],
  member: ['team member', 'mwanatimu'],
  offer: ['a job offer', 'ofa ya kazi'],
  order_request: ['order request', 'ombi la oda'],
  packing_slip: ['packing slip', 'hati ya ufungashaji'],
  payroll_run: ['payroll', 'mishahara'],
  plan: ['plan', 'mpango'],
  purchase_order: ['purchase order', 'oda ya manunuzi'],
  recruiting_task: ['recruiting task', 'kazi ya uajiri'],
  sales_order: ['sales order', 'oda ya mauzo'],
  sender: ['the credentials for', 'vitambulisho vya'],
  shipping_zone: ['delivery zone', 'eneo la kufikisha'],
  shop: ['shop', 'duka'],
  vendor: ['supplier', 'msambazaji'],
  vendor_credit: ['supplier credit', 'punguzo la msambazaji'],
  visa: ['a work permit', 'kibali cha kazi'],
  warehouse: ['warehouse', 'ghala'],
};

const spaced = (code: string) => code.replaceAll(/[_.-]/g, ' ');

/** "Approved purchase order PO-2026-00004". A deed without words of its own is named after the thing. */
export function describeActivity({ entityType, kind = entityType, action, summary }: AuditRecord) {
  const thing = THINGS[kind] ?? [spaced(kind), spaced(kind)];
  const deed = DEEDS[action];
  const sentence = (language: 0 | 1) => {
    const subject = [thing[language], summary].filter(Boolean).join(' ');
    return deed ? `${deed[language]} ${subject}` : `${capitalise(subject)}: ${spaced(action)}`;
  };
  return { description: sentence(0), descriptionSw: sentence(1) };
}
