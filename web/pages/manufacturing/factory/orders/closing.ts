import { detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { ORDER_KEY, type ProductionOrder } from '#contract/manufacturing/order.ts';
import { actionList } from '#features/manufacturing-records/action-data.ts';

/** The newest. An order that was closed before them is corrected in its drawer. */
export const closings = actionList({ type: 'batch-close', limit: 500 });

/** The record that closed an order, through which the batch is corrected or opened again. */
export const closingOf = ({ orderNumber }: ProductionOrder): ManufacturingAction | undefined =>
  closings.data?.find(({ details }) => detailText(details, ORDER_KEY) === orderNumber);
