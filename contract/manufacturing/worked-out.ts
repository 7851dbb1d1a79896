import { isServerKey } from './action.ts';
import { DEDUCTED_KEY } from './coffee/growers.ts';
import { TYPE } from './crushing/chain.ts';
import { ORDER_KEY } from './order.ts';

const DELIVERY = ['Deduction %', 'Gross kg', 'Tare %', 'Tare kg', 'Net kg', DEDUCTED_KEY];

/** What the server numbers or works out for each type of record, beside its own bookkeeping. */
const WORKED_OUT: Record<string, readonly string[]> = {
  'production-order': [ORDER_KEY],
  'coffee-cherry-intake': DELIVERY,
  'coffee-parchment-intake': DELIVERY,
  'coffee-farm-contract': ['Contract value (TZS)'],
  'coffee-redry': ['Weight loss kg'],
  'coffee-custody-handoff': ['Net kg', 'Grade', 'Stage'],
  'coffee-movement-request': ['Movement ID', 'Movement ref', 'Net kg', 'Value (TZS)'],
  'coffee-movement-receipt': ['Variance kg', 'Variance value (TZS)'],
  [TYPE.pass]: ['Dispatch cleared by'],
};

/** A detail that nobody can write or correct. */
export const isWorkedOut = (actionType: string, key: string) =>
  isServerKey(key) || WORKED_OUT[actionType]?.includes(key) === true;
