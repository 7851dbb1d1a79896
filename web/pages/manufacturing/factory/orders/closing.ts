import { detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { ORDER_KEY, type ProductionOrder } from '#contract/manufacturing/order.ts';
import { actionsOf } from '#features/manufacturing-records/action-data.ts';

export const closings = actionsOf('batch-close');

/** The record that closed an order, through which the batch is corrected or opened again. */
export const closingOf = ({ orderNumber }: ProductionOrder): ManufacturingAction | undefined =>
  closings.data?.findLast(({ details }) => detailText(details, ORDER_KEY) === orderNumber);
