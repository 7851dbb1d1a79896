/*
 * Types the requests that list, add and correct the revaluations and inspections of a collateral
 * item. Each kind has a details type that is sent and a wider one that comes back with its ids,
 * and the `Requests` entries tie both to their routes.
 */
import type { OfTenant } from '#contract/requests.ts';
import type { EditReason } from './loan-requests.ts';

export interface RevaluationDetails {
  newValue: number;
  valuationDate: string;
  valuedByUserId: string;
  reason: string;
  notes?: string;
}

export interface Revaluation extends RevaluationDetails {
  revaluationId: string;
  collateralId: string;
  previousValue: number;
  createdAt?: string;
}

export interface InspectionDetails {
  inspectionDate: string;
  inspectedByUserId: string;
  condition: string;
  isAccessible: boolean;
  isInOriginalLocation: boolean;
  observations: string;
  /** These three are left out of a new inspection when empty, and cleared in an edit by null. */
  currentEstimatedValue?: number | null;
  nextInspectionDate?: string | null;
  recommendations?: string | null;
}

export interface Inspection extends InspectionDetails {
  inspectionId: string;
  collateralId: string;
  createdAt?: string;
}

interface OfItem {
  collateralId: string;
}

declare module '#contract/requests.ts' {
  // Edits use `Required`, so optional fields must be sent too: `notes` as a string, the last three
  // of an inspection as a value or null. The body names the reason but no `collateralId`.
  interface Requests {
    'GET /mf/collateral-revaluations': { query: OfItem; reply: { revaluations?: Revaluation[] } };
    'POST /mf/collateral-revaluations': { body: OfTenant & OfItem & RevaluationDetails };
    'PUT /mf/collateral-revaluations/:revaluationId': { body: Required<RevaluationDetails> & EditReason };
    'GET /mf/collateral-inspections': { query: OfItem; reply: { inspections?: Inspection[] } };
    'POST /mf/collateral-inspections': { body: OfTenant & OfItem & InspectionDetails };
    'PUT /mf/collateral-inspections/:inspectionId': { body: Required<InspectionDetails> & EditReason };
  }
}
