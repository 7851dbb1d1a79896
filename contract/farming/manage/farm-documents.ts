/*
 * Turns expenses, activities, kibarua payments and sales of the farm into the documents that
 * Accounting takes. Money that went out passes through `paidExpense` and comes out as an expense
 * paid in full, while a sale becomes an invoice that is sent but carries no payment. The notes of
 * each document open with a tag built from the record's id, which `farmTagOf` reads back, so a new
 * kind of tag has to be added to its pattern as well. Nothing is posted or stored here.
 */
import { methodNamed } from '../../accounting/payment-source.ts';
import { calendarDay, today } from '../../calendar-day.ts';
import { BASE_CURRENCY, toAmount } from '../../money.ts';
import { capitalise } from '../../wording.ts';
import { namesOf, type Place, placePath } from './farm-index.ts';
import type { Activity, FarmExpense, Sale } from './farm-records.ts';
import { activityCost, expenseAmount } from './roll-ups.ts';

/** What a farm record becomes in Accounting. Its texts stay English, whatever the page's language. */
export interface FarmDocument {
  customerName: string;
  documentType: 'expense' | 'invoice';
  notes: string;
  issueDate?: string;
  currencyCode: string;
  status: 'paid' | 'sent';
  paidAmount?: number;
  /** Decides which account the money left. */
  paymentMethod?: string;
  lines: { description: string; quantity: number; unitPrice: number; taxRate: number; category?: string }[];
}

export interface KibaruaPay {
  id: string;
  workerId: string;
  workerName: string;
  amount: number;
  date: string;
  note: string;
}

/** The tag that opens a farm document's notes, as `[FM-ACT-act-1]`. */
export function farmTagOf(notes: string | undefined): string | undefined {
  // Only a tag at the very start counts. The id needs at least one character and ends at the first
  // `]`.
  return /^\[FM-(?:EXP|ACT|VPAY|REV)-[^\]]+\]/u.exec(notes ?? '')?.[0];
}

/**
 * An empty place or body drops out together with its dash, so a payout without a place reads
 * `[FM-VPAY-p1] Vibarua wage payout`.
 */
const notesOf = (tag: string, place: string, body: string) => `${tag} ${[place, body].filter(Boolean).join(' — ')}`;
const withAside = (text: string, aside: string) => (aside ? `${text} (${aside})` : text);

/**
 * One untaxed line of quantity 1 carries the whole amount, so the line's total and `paidAmount`
 * cannot differ.
 */
function paidExpense(amount: number, paidBy: string | undefined, description: string, category: string) {
  return {
    documentType: 'expense' as const,
    currencyCode: BASE_CURRENCY,
    status: 'paid' as const,
    paidAmount: amount,
    paymentMethod: methodNamed(paidBy),
    lines: [{ description, quantity: 1, unitPrice: amount, taxRate: 0, category }],
  };
}

/**
 * Without a date the document has no `issueDate` at all, unlike that of an activity, which falls
 * back to today.
 */
export function expenseDocument(expense: FarmExpense): FarmDocument {
  const { id, description, category, date } = expense;
  const place = placePath(expense);
  const line = withAside(category ? capitalise(category) : 'Farm expense', place);
  return {
    customerName: description?.trim() || `Farm — ${category || 'expense'}`,
    notes: notesOf(`[FM-EXP-${id}]`, place, description ? description.trim() : `Farm ${category || 'expense'}`),
    ...(date && { issueDate: date }),
    ...paidExpense(expenseAmount(expense), expense.paidBy, line, category || 'other'),
  };
}

/**
 * An activity holds only the ids of its place, so the caller looks the place up and passes it in
 * for the names.
 */
export function activityDocument(activity: Activity, at: Place): FarmDocument {
  const { id, action, kind, input, workerName, loggedAt } = activity;
  const place = placePath(namesOf(at));
  const title = action || kind || 'Farm activity';
  // "Feeding" with the input "Manure" on plot A1 of North becomes "Feeding · Manure (North / A1)".
  const line = withAside(input ? `${title} · ${input}` : title, place);
  return {
    customerName: workerName?.trim() || `Farm activity — ${kind || 'labour'}`,
    notes: notesOf(`[FM-ACT-${id}]`, place, title),
    issueDate: activity.activityDate || activity.date || (loggedAt && calendarDay(loggedAt)) || today(),
    ...paidExpense(activityCost(activity), activity.paidBy, line, kind?.toLowerCase() || 'labour'),
  };
}

/**
 * Stored activities are recognised by this exact text. With another wording, `isKibaruaPay` would
 * no longer find the earlier payments.
 */
const KIBARUA_PAY = 'Kibarua pay — ';

/** A payment to a kibarua is kept as an activity of this name. */
export const kibaruaPayTitle = (workerName: string) => KIBARUA_PAY + workerName;
export const isKibaruaPay = ({ action = '' }: Activity) => action.startsWith(KIBARUA_PAY);

export function kibaruaPayDocument(pay: KibaruaPay, paidBy: string | undefined): FarmDocument {
  const { id, workerName, amount, date, note } = pay;
  const customerName = workerName.trim() || 'Kibarua worker';
  return {
    customerName,
    notes: notesOf(`[FM-VPAY-${id}]`, '', 'Vibarua wage payout'),
    issueDate: date,
    ...paidExpense(amount, paidBy, withAside(`Kibarua pay — ${customerName}`, note), 'labour'),
  };
}

export function saleDocument(sale: Sale): FarmDocument {
  const { id, qtySold, unit = '', buyer, date } = sale;
  const place = placePath(sale);
  // A missing, zero or negative quantity counts as 1, which avoids a division by zero and keeps
  // the total: 5000 without a quantity is one unit at 5000.
  const quantity = toAmount(qtySold) > 0 ? toAmount(qtySold) : 1;
  // Unrounded, so that 3 bags for 100,000 come to exactly 100,000.
  const unitPrice = toAmount(sale.totalAmount) / quantity;
  return {
    customerName: buyer?.trim() || 'Farm Buyer',
    documentType: 'invoice',
    notes: notesOf(`[FM-REV-${id}]`, place, `${qtySold || ''} ${unit} to ${buyer || 'Buyer'}`.trim()),
    ...(date && { issueDate: date }),
    currencyCode: BASE_CURRENCY,
    status: 'sent',
    lines: [{ description: withAside('Farm sale', place), quantity, unitPrice, taxRate: 0 }],
  };
}
