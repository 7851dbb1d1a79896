/*
 * Decides which forms an order leads to and opens them with its number and product filled in.
 * stepsOf picks the steps from status and quality result, and orderStep builds the action for one
 * of them.
 */
import { ORDER_KEY, type ProductionOrder } from '#contract/manufacturing/order.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { fillIn } from '../../forms/form-details.ts';
import { flowAction } from '../../forms/open-flow.ts';
import type { Typed } from '../../forms/plain-form.ts';
import { isOpen, statusOf } from './order-terms.ts';

/** For the forms that ask for a product too. What was typed there stays. */
export const productOf = (typed: Typed, productName = '') => fillIn(typed, ORDER_KEY, { Product: productName });

export const orderStep = (order: ProductionOrder, flow: string, label: string): Action | false =>
  flowAction(flow, label, { [ORDER_KEY]: order.orderNumber, ...productOf({}, order.productName) });

/** What an order can be led through, the likeliest next step first. */
export function stepsOf(order: ProductionOrder): (Action | false)[] {
  const step = (flow: string, label: string) => orderStep(order, flow, label);
  // A closed order has nothing left to produce, so dispatch is its one step.
  if (!isOpen(order)) return [step('dispatch-confirm', lang('Dispatch', 'Safirisha'))];
  const issue = step('material-issue', lang('Issue materials', 'Toa malighafi'));
  const check = step('qc-check', lang('QC check', 'Ukaguzi wa ubora'));
  const close = step('batch-close', lang('Close batch', 'Funga kundi'));
  const beforePass = statusOf(order) === 'planned' ? issue : check;
  // The likeliest step is the same object as one of the later three, so the Set drops its second
  // appearance. A passed order gives close, issue, check.
  return [...new Set([order.qcStatus === 'pass' ? close : beforePass, issue, check, close])];
}
