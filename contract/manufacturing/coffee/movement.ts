/**
 * Gives the shape of a coffee movement between two sites, with its weights, variance and trail of
 * steps. The decisions are a subset of the statuses, listed as a constant so that the type follows
 * from the list.
 */
export type MovementStatus =
  | 'pending_approval'
  | 'approved'
  | 'dispatched'
  | 'received'
  | 'returned'
  | 'rejected'
  | 'cancelled';

export const MOVEMENT_DECISIONS = ['approved', 'returned', 'rejected', 'cancelled'] as const;

export type MovementDecision = (typeof MOVEMENT_DECISIONS)[number];

export const USUAL_TOLERANCE_PCT = 1;

export interface TrailStep {
  /** `request`, `approval`, `dispatch` or `receipt`. */
  kind: string;
  summary: string;
  actorUserId?: string;
  at: string;
  netKg: number | null;
  bags: number;
  valueTzs: number;
  remarks: string;
}

/** Coffee on its way from one of the company's sites to another. */
export interface Movement {
  movementId: string;
  movementRef: string;
  status: MovementStatus;
  requestedByUserId?: string;
  approvedByUserId?: string;
  requestedAt: string;
  requestedKg: number;
  dispatchedKg: number | null;
  receivedKg: number | null;
  /** Received less dispatched. */
  varianceKg: number | null;
  /**
   * A number even where `varianceKg` is null, so look at that one to learn whether there is a
   * variance.
   */
  variancePct: number;
  varianceValueTzs: number | null;
  varianceFlagged: boolean;
  stageLabel: string;
  grade: string;
  cropType: string;
  batch: string;
  fromLocationId: string;
  fromLocationName: string;
  toLocationId: string;
  toLocationName: string;
  trail: TrailStep[];
}

/**
 * A `returned` movement is still open, as are those waiting, approved or dispatched.
 */
export const isOpenMovement = ({ status }: Movement) => !['received', 'rejected', 'cancelled'].includes(status);
