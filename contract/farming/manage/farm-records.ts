import type { ApprovalRequest, AuditEvent } from '../oversight.ts';
import type { FarmingSecurity } from '../roles.ts';

/** Shillings for one day of a casual worker whose own rate is not known. */
export const DAY_RATE = 8000;

export interface FarmRecord {
  id: string;
  deleted?: boolean;
  deletedAt?: string;
}

export interface Mapped {
  /** A closed ring: the last point equals the first. */
  geoPolygon?: { lat: number; lng: number }[];
  areaSqm?: number;
  areaAcres?: number;
  gpsLat?: number;
  gpsLng?: number;
}

export interface Farm extends FarmRecord, Mapped {
  name: string;
  location?: string;
  /** In acres. */
  totalSize?: number;
  boundaryPerimeterM?: number;
  boundaryVertices?: number;
  mapNotes?: string;
}

export interface Land extends FarmRecord, Mapped {
  name: string;
  sizeAcres?: number;
  plantId?: string;
  createdAt?: string;
}

export interface Plot extends Land {
  farmId: string;
}

export interface SubPlot extends Land {
  plotId: string;
}

export interface PlaceIds {
  farmId?: string;
  plotId?: string;
  subPlotId?: string;
}

/** Older sales and expenses have only the names. */
export interface NamedPlace extends PlaceIds {
  farmName?: string;
  plotName?: string;
  subPlotName?: string;
}

export interface Posted {
  accountingInvoiceId?: string;
  accountingReferenceNumber?: string;
}

export interface Activity extends FarmRecord, PlaceIds, Posted {
  /** Counted from planting; negative before it. */
  day?: number;
  action?: string;
  kind?: string;
  input?: string;
  qty?: number;
  /** The unit of `qty`. */
  unitQty?: string;
  inputCost?: number;
  labourCost?: number;
  /** Where it is set, it stands for the two costs above. */
  totalCost?: number;
  /** `vibarua:<id>` or `hr:<id>`; older records hold a casual worker's bare id. */
  workerId?: string;
  workerName?: string;
  /** `pending`, `in-progress` or `done`. */
  status?: string;
  paid?: boolean;
  /** The cost when it was paid. A colleague may have changed it before the payment reached the others. */
  paidAmount?: number;
  paidBy?: string;
  /** The input should have left the stock, which gave no answer or refused. */
  inputWaits?: boolean;
  images?: string[];
  activityDate?: string;
  loggedAt?: string;
  updatedAt?: string;
  /** Older names of `qty`, `unitQty`, `activityDate` and `loggedAt`. */
  quantity?: number;
  unit?: string;
  date?: string;
  createdAt?: string;
}

export interface Kibarua extends FarmRecord {
  name: string;
  phone?: string;
  dailyRate?: number;
  backendWorkerId?: string;
  fromBackend?: boolean;
  /** An older name of `backendWorkerId`. */
  workerId?: string;
}

export interface Practice {
  day?: number;
  kind?: string;
  action?: string;
  input?: string;
  qtyPerAcre?: number;
  unitQty?: string;
  costPerUnit?: number;
  labourDaysPerAcre?: number;
}

export interface Plant extends FarmRecord {
  name: string;
  seasonDays?: number;
  yieldPerAcre?: number;
  unit?: string;
  pricePerUnit?: number;
  isTenantDefault?: boolean;
  practices?: Practice[];
  /** An older name of `practices`. */
  defaultActivities?: Practice[];
  clonedFromId?: string;
  importedFromLibraryAt?: string;
}

export interface Sale extends FarmRecord, NamedPlace, Posted {
  qtySold?: number;
  unit?: string;
  buyer?: string;
  totalAmount?: number;
  date?: string;
}

export interface FarmExpense extends FarmRecord, NamedPlace, Posted {
  description?: string;
  category?: string;
  date?: string;
  amount?: number;
  paid?: boolean;
  paymentStatus?: string;
  /** As that of an activity. */
  paidAmount?: number;
  paidAt?: string;
  paidBy?: string;
}

export interface FarmRecords {
  farms: Farm;
  plots: Plot;
  subPlots: SubPlot;
  activities: Activity;
  vibarua: Kibarua;
  plants: Plant;
  revenues: Sale;
  expenses: FarmExpense;
}

export type FarmList = keyof FarmRecords;
export type FarmLists = { [List in FarmList]: FarmRecords[List][] };

/** All that a company keeps of its own farms. It is stored and sent whole. */
export interface FarmBlob extends FarmLists {
  locations: unknown[];
  customCategories: unknown[];
  approvalRequests: ApprovalRequest[];
  auditEvents: AuditEvent[];
  security: FarmingSecurity;
  selectedPlotId: string;
  selectedSubPlotId: string;
  /** Names the latest pushes that this copy holds. Only the copy on the server has it. */
  pushes?: string[] | undefined;
}

export function live<Row extends FarmRecord>(records: readonly Row[]): Row[] {
  return records.filter((record) => !record.deleted);
}

/** Whether the activity goes to the trash with those places. One on a plot stays while only its farm is among them. */
export function isWorkOn(places: ReadonlySet<string | undefined>, { farmId, plotId, subPlotId }: Activity): boolean {
  return places.has(subPlotId) || places.has(plotId) || (!plotId && !subPlotId && places.has(farmId));
}

export function stepsOf(plant: Plant | undefined): Practice[] {
  return plant?.practices ?? plant?.defaultActivities ?? [];
}

/** Of an expense or of work. */
export function isExpensePaid({ paid, paymentStatus }: Pick<FarmExpense, 'id' | 'paid' | 'paymentStatus'>): boolean {
  return paid === true || paymentStatus === 'paid';
}
