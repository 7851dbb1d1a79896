export interface ProductionOrder {
  orderId: string;
  orderNumber: string;
  productName: string;
  plannedQuantity?: number;
  actualQuantity?: number;
  unitLabel?: string;
  /** `planned`, `in_progress`, `hold` or `closed`, in any case; older orders have other words for these. */
  status?: string;
  /** `pass`, `hold`, `reject` or `pending`. */
  qcStatus?: string;
  dueAt?: string;
  targetDate?: string;
  lineLabel?: string;
  shiftLabel?: string;
  notes?: string;
  createdAt: string;
  updatedAt?: string;
}

/** The fields that a correction may change, each with the detail of the order's form that first gave it. */
export const ORDER_DETAIL_KEYS = {
  productName: 'Product',
  plannedQuantity: 'Planned qty',
  unitLabel: 'Unit',
  dueAt: 'Due date',
  lineLabel: 'Line',
  shiftLabel: 'Shift',
  notes: 'Notes',
} as const;

/** The detail by which other records name their order's number. */
export const ORDER_KEY = 'Production order';
