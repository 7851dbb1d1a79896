/*
 * Holds the geometry of the operations map: where the boxes stand, which of them are connected,
 * and how a connection becomes a curve. Boxes are placed by column and row on a grid, and the
 * connections hold the box objects themselves, so moving a box moves its lines with it. The names
 * and labels are functions, so that they are worded in the language in use when they are drawn.
 */
import { lang } from '#core/language.ts';
import type { Tone } from '#ui/theme/tone.ts';

export const BOX = { width: 220, height: 102 };
/**
 * Just fits the grid with a margin of 8: the last column ends at 8 + 3 * 268 + 220 = 1032 and the
 * last row at 8 + 2 * 176 + 102 = 462. A further row or column needs a larger map.
 */
export const MAP = { width: 1040, height: 470 };

export type BoxId =
  | 'crm'
  | 'ecommerce'
  | 'procurement'
  | 'hr'
  | 'sales'
  | 'inventory'
  | 'expenses'
  | 'tra'
  | 'accounting';

interface Box {
  id: BoxId;
  name: () => string;
  /** The colour of its category: selling, supply, people and spending, or the books. */
  tone: Tone;
  /**
   * The top left corner, in the units of the map's viewBox.
   */
  x: number;
  y: number;
}

export interface Connection {
  from: Box;
  to: Box;
  label: () => string;
  /** A main flow, as against a secondary one. */
  primary: boolean;
}

function box(id: BoxId, column: number, row: number, tone: Tone, name: () => string): Box {
  // The steps leave gaps of 48 between columns and 74 between rows. Column 0.5 in row 1 gives x =
  // 142 and y = 184.
  return { id, name, tone, x: 8 + column * 268, y: 8 + row * 176 };
}

const crm = box('crm', 0, 0, 'success', () => lang('Customers & CRM', 'Wateja na CRM'));
const ecommerce = box('ecommerce', 1, 0, 'success', () => lang('Ecommerce', 'Duka la Mtandaoni'));
const procurement = box('procurement', 2, 0, 'info', () => lang('Procurement', 'Manunuzi'));
const hr = box('hr', 3, 0, 'warning', () => lang('HR & Payroll', 'Wafanyakazi na Mishahara'));
/**
 * Half columns set the box midway between two boxes of the row above.
 */
const sales = box('sales', 0.5, 1, 'success', () => lang('Invoicing', 'Ankara'));
const inventory = box('inventory', 1.5, 1, 'info', () => lang('Inventory', 'Stoki'));
const expenses = box('expenses', 2.5, 1, 'warning', () => lang('Expenses', 'Matumizi'));
const tra = box('tra', 0.5, 2, 'highlight', () => 'TRA / VFD');
const accounting = box('accounting', 1.5, 2, 'highlight', () => lang('Accounting', 'Uhasibu'));

export const BOXES = [crm, ecommerce, procurement, hr, sales, inventory, expenses, tra, accounting];

/**
 * Each connection leads one row down, which the curves rely on: they leave at the bottom and
 * arrive at the top. A pair may appear only once, as the drawing builds an element id from its two
 * box ids.
 */
export const CONNECTIONS: Connection[] = [
  { from: crm, to: sales, primary: true, label: () => lang('Customers are invoiced', 'Wateja hupewa ankara') },
  { from: ecommerce, to: sales, primary: true, label: () => lang('Orders become invoices', 'Oda huwa ankara') },
  { from: ecommerce, to: inventory, primary: false, label: () => lang('Orders draw on stock', 'Oda hupunguza bidhaa') },
  { from: procurement, to: inventory, primary: true, label: () => lang('Goods are received', 'Bidhaa hupokelewa') },
  { from: procurement, to: expenses, primary: false, label: () => lang('Suppliers are paid', 'Wasambazaji hulipwa') },
  { from: hr, to: expenses, primary: true, label: () => lang('Salaries are paid', 'Mishahara hulipwa') },
  { from: sales, to: tra, primary: true, label: () => lang('Fiscal receipts are issued', 'Risiti za TRA hutolewa') },
  { from: sales, to: accounting, primary: true, label: () => lang('Revenue is posted', 'Mapato huandikwa') },
  {
    from: inventory,
    to: accounting,
    primary: false,
    label: () => lang('Cost of sales is posted', 'Gharama za mauzo huandikwa'),
  },
  { from: expenses, to: accounting, primary: true, label: () => lang('Expenses are posted', 'Matumizi huandikwa') },
];

/** From the bottom centre of one box to the top centre of the other. */
export function connectionEnds({ from, to }: Connection) {
  // From crm to sales this gives 118,110 and 252,184.
  return { x1: from.x + BOX.width / 2, y1: from.y + BOX.height, x2: to.x + BOX.width / 2, y2: to.y };
}

export function connectionPath(connection: Connection): string {
  const { x1, y1, x2, y2 } = connectionEnds(connection);
  // Keeps short curves from looking almost straight. Between neighbouring rows 0.45 * 74 is 33.3,
  // so the minimum of 40 applies.
  const bend = Math.max(0.45 * Math.abs(y2 - y1), 40);
  // Each control point lies straight below or above its end, so the curve leaves and arrives
  // vertically: M118,110 C118,150 252,144 252,184 for crm to sales.
  return `M${x1},${y1} C${x1},${y1 + bend} ${x2},${y2 - bend} ${x2},${y2}`;
}
