/*
 * Holds the valibot schemas that check what is sent in for the fleet's records, and derives the
 * records' types from them. Small shapes at the top, such as `text`, `figure` and `moment`, are
 * shared by the schemas below, so a change to one reaches many forms. `ofVehicle` and `byDriver`
 * are spread into the schemas that need a vehicle or can name a driver. At the end the output type
 * of each record's schema goes into `RecordFields`, with extra fields for what no form supplies.
 * `v.object` leaves unknown keys out of its output, so a field missing from a schema is dropped
 * without an error.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import {
  amount,
  documentDay,
  optionalLongText,
  requiredName,
  requiredText,
  shortText,
  unitAmount,
  wholeNumber,
} from '../field-shapes.ts';
import { MAX_AMOUNT } from '../money.ts';
import { someMoney } from './input-shapes.ts';
import { type RecordType, STATUS_FLOW } from './record-types.ts';

/**
 * `v.optional` lets a field be absent or undefined, but not null. The same goes for the other
 * optional shapes here.
 */
const text = v.optional(shortText);
const figure = v.optional(amount);
const day = v.optional(documentDay);
const flag = v.optional(v.boolean());
/**
 * Marks out of 100: 100 passes and 100.5 does not.
 */
const score = v.optional(v.pipe(amount, v.maxValue(100)));
/**
 * Strictly above 0, since an entry of no litres would record nothing. `partsUsageInput` borrows it
 * for its quantity.
 */
const litres = v.pipe(unitAmount, v.gtValue(0));
/**
 * Checks that the text can be read as a date and time but hands it on as text, so stored moments
 * keep the format and offset they were sent with. Compare them by parsing, not as strings.
 */
const moment = v.optional(
  v.pipe(
    shortText,
    v.check(
      (value) => !Number.isNaN(Date.parse(value)),
      inBoth(['Expected a date and time.', 'Weka tarehe na saa sahihi.']),
    ),
  ),
);
/**
 * The bounds are inclusive, in degrees. Required as it stands: a tracker's position must have both
 * coordinates, while stops and geofences wrap them in `v.optional`.
 */
const latitude = v.pipe(v.number(), v.minValue(-90), v.maxValue(90));
const longitude = v.pipe(v.number(), v.minValue(-180), v.maxValue(180));
/** A typed reference, or a whole file as a data address. */
const fileRef = v.pipe(v.string(), v.maxLength(4_000_000));
/**
 * At most 20 files, each up to 4,000,000 characters. A data address in base64 takes about four
 * characters for three bytes, so that is a file of nearly 3 MB.
 */
const fileRefs = v.optional(v.pipe(v.array(fileRef), v.maxLength(20)));
/**
 * Takes the allowed values from `STATUS_FLOW`, so a status added there is accepted here as well.
 * For a type without an entry the list is empty, and then any status given is refused while
 * leaving it out still passes. It checks only that the status exists, not that the record may move
 * to it.
 */
const statusOf = (type: RecordType) => v.optional(v.picklist(STATUS_FLOW[type] ?? []));
const oneOf = (...values: string[]) => v.optional(v.picklist(values));

/**
 * Makes the vehicle required, with a message in both languages. Schemas whose vehicle may be left
 * out, such as `driverEventInput`, declare `vehicleId: text` instead of spreading this.
 */
const ofVehicle = { vehicleId: requiredText(inBoth(['Choose a vehicle.', 'Chagua gari.'])) };
/**
 * Id and name are separate and both optional, so a driver can be given by name alone.
 */
const byDriver = { driverEmployeeId: text, driverName: text };
const notes = optionalLongText;

/**
 * `usesFuel` takes a boolean or the words `true` and `false`, as a form's select sends them. It
 * compares text because `Boolean('false')` would be true. After parsing it is a real boolean, or
 * undefined when not answered.
 */
export const vehicleInput = v.object({
  plateNumber: requiredName(),
  make: text,
  model: text,
  year: v.optional(wholeNumber(1900, 2100)),
  color: text,
  vehicleType: text,
  chassisNumber: text,
  engineNumber: text,
  ownershipType: text,
  equipmentKind: text,
  usesFuel: v.optional(
    v.pipe(
      v.union([v.boolean(), v.picklist(['true', 'false'])]),
      v.transform((answer) => String(answer) === 'true'),
    ),
  ),
  fuelType: text,
  burnRateLitresPerHour: figure,
  burnRateLitresPerDay: figure,
  otherCostPerHour: figure,
  otherCostPerDay: figure,
  linkedFuelTankId: text,
  currentDriverEmployeeId: text,
  currentDriverName: text,
  dailyRate: figure,
  weeklyRate: figure,
  monthlyRate: figure,
  documentRefs: fileRefs,
  sourceModule: text,
});

export const driverInput = v.object({
  fullName: requiredName(),
  phone: text,
  engagement: text,
  transporterName: text,
  employeeId: text,
  licenceNumber: text,
  licenceClass: text,
  licenceExpiresAt: day,
  nationalId: text,
  defaultVehicleId: text,
  defaultPlateNumber: text,
  status: oneOf('active', 'suspended', 'inactive'),
  sourceModule: text,
  notes,
});

/**
 * Only the name is required. Each coordinate is optional by itself, so test for both before
 * placing a stop on a map.
 */
const stop = v.object({ name: requiredName(), lat: v.optional(latitude), lng: v.optional(longitude) });
export type TripStop = v.InferOutput<typeof stop>;

/**
 * No field is required, so a trip can be saved as a bare draft and filled in later. Distances,
 * mileages and sums are checked one by one; nothing here compares the ending mileage with the
 * starting one or adds up the expenses.
 */
export const tripInput = v.object({
  ...byDriver,
  tripNumber: text,
  tripDate: day,
  status: statusOf('trip'),
  customerId: text,
  customerName: text,
  vehicleId: text,
  origin: text,
  destination: text,
  cargoDetails: optionalLongText,
  priority: text,
  startingMileage: figure,
  endingMileage: figure,
  routeDistanceKm: figure,
  stops: v.optional(v.pipe(v.array(stop), v.maxLength(100))),
  incomeAmount: figure,
  driverAllowanceAmount: figure,
  nightAllowanceAmount: figure,
  otherTripExpenseAmount: figure,
  expenseAmount: figure,
  promisedAt: moment,
  etaAt: moment,
  deliveredAt: moment,
  notes,
});

/**
 * Only the vehicle and the litres are required. `totalCost` is not checked against `litres` times
 * `costPerLitre`, so the two can differ.
 */
export const fuelLogInput = v.object({
  ...ofVehicle,
  ...byDriver,
  fuelDate: day,
  tripId: text,
  litres,
  costPerLitre: figure,
  totalCost: figure,
  fuelStation: text,
  odometerReading: figure,
  receiptDocumentRef: v.optional(fileRef),
});

/**
 * `balanceLitres` is built from `v.number()` with an upper limit alone, so that it can go below 0.
 */
export const fuelTankInput = v.object({
  name: requiredName(),
  tankNumber: text,
  fuelType: text,
  capacityLitres: figure,
  /** Given once, as the opening balance. Below 0 while a purchase that was cancelled is still to be entered right. */
  balanceLitres: v.optional(v.pipe(v.number(), v.maxValue(MAX_AMOUNT))),
  /** Given once, for the opening balance. From then on it follows from what was bought and issued. */
  avgCostPerLitre: v.optional(unitAmount),
  /** What it was opened with, for a correction. */
  openingLitres: figure,
  openingCostPerLitre: v.optional(unitAmount),
  sourceModule: text,
  status: oneOf('active', 'inactive'),
  notes,
});
/**
 * `litres` and `amountTzs` are both required, so a price per litre can be worked out from any
 * purchase: 500 litres for 1,500,000 come to 3,000 each. As `litres` is above 0, that division is
 * possible.
 */
export const tankPurchaseInput = v.object({
  tankId: requiredText(inBoth(['Choose a tank.', 'Chagua tanki.'])),
  litres,
  amountTzs: amount,
  vendorName: text,
  txnDate: day,
  note: notes,
});
/**
 * Has no price field: an issue says how much went to which vehicle, and its cost has to come from
 * the tank.
 */
export const tankIssueInput = v.object({
  ...ofVehicle,
  ...byDriver,
  tankId: requiredText(inBoth(['Choose a tank.', 'Chagua tanki.'])),
  litres,
  tripId: text,
  odometerReading: figure,
  txnDate: day,
  note: notes,
});

/**
 * `variancePercent` may be negative, for a use below what was expected. `v.finite()` keeps out
 * infinity, which `v.number()` alone lets through.
 */
export const fuelAnomalyInput = v.object({
  ...ofVehicle,
  ...byDriver,
  anomalyType: requiredName(),
  severity: text,
  variancePercent: v.optional(v.pipe(v.number(), v.finite())),
  fuelStation: text,
  status: oneOf('open', 'resolved'),
  notes,
});

export const scorecardInput = v.object({
  ...byDriver,
  periodEnd: day,
  tripCount: v.optional(wholeNumber(0)),
  safetyScore: score,
  fuelScore: score,
  complianceScore: score,
  overallScore: score,
  trend: text,
  notes,
});

export const tyreInput = v.object({
  ...ofVehicle,
  position: text,
  serialNumber: text,
  brand: text,
  installedAt: day,
  treadDepthMm: figure,
  costAmount: figure,
  status: oneOf('in_service', 'spare', 'retreaded', 'scrapped'),
  notes,
});

export const podInput = v.object({
  tripId: requiredText(inBoth(['Choose a trip.', 'Chagua safari.'])),
  recipientName: requiredName(),
  deliveredAt: moment,
  photoRefs: fileRefs,
  signatureRef: v.optional(fileRef),
  notes,
});

export const driverEventInput = v.object({
  ...byDriver,
  vehicleId: text,
  eventType: requiredName(),
  occurredAt: moment,
  notes,
});

/**
 * One day's log, so `drivingHours` stops at 24.
 */
export const driverLogInput = v.object({
  ...byDriver,
  logDate: day,
  vehicleId: text,
  dutyStatus: text,
  drivingHours: v.optional(v.pipe(amount, v.maxValue(24))),
  distanceKm: figure,
  notes,
});

/**
 * `floatType` is required and has no default, because one schema serves money given to a driver
 * and money collected or settled.
 */
export const driverFloatInput = v.object({
  ...byDriver,
  floatType: v.picklist(['advance', 'fuel_float', 'cod_collection', 'reconciliation']),
  tripId: text,
  amount: someMoney,
  currency: text,
  method: text,
  provider: text,
  reference: text,
  entryDate: day,
  status: statusOf('driver_float'),
  notes,
});

/**
 * The centre and radius are optional, so code that tests whether a vehicle is inside has to handle
 * a zone that lacks them.
 */
export const geofenceInput = v.object({
  name: requiredName(),
  zoneType: text,
  vehicleId: text,
  centerLat: v.optional(latitude),
  centerLng: v.optional(longitude),
  radiusKm: v.optional(v.pipe(amount, v.maxValue(20_000))),
  alertOnExit: flag,
  alertOnEnter: flag,
});

export const positionInput = v.object({
  ...ofVehicle,
  lat: latitude,
  lng: longitude,
  recordedAt: moment,
  speedKmh: figure,
  source: text,
  deviceId: text,
});

/**
 * The code is turned into capitals, so `p0301` and `P0301` are stored as the same fault.
 */
export const diagnosticInput = v.object({
  ...ofVehicle,
  faultCode: v.pipe(requiredName(), v.toUpperCase()),
  description: text,
  severity: text,
  recordedAt: moment,
});

export const maintenanceInput = v.object({
  ...ofVehicle,
  issue: v.pipe(requiredText(), v.maxLength(4000)),
  maintenanceType: text,
  maintenanceDate: day,
  costAmount: figure,
  vendorName: text,
  status: statusOf('maintenance'),
  documentRefs: fileRefs,
});

/**
 * Can run by days, by distance or by both. `intervalDays` is a whole number from 1 to 3650: 0 is
 * refused, as it would make the service due again on the day it was done. The next due date is not
 * accepted here; the record adds it.
 */
export const scheduleInput = v.object({
  ...ofVehicle,
  scheduleName: requiredName(),
  intervalDays: v.optional(wholeNumber(1, 3650)),
  intervalKm: figure,
  lastServiceDate: day,
  lastServiceMileage: figure,
  notes,
});

export const workOrderInput = v.object({
  ...ofVehicle,
  workOrderNumber: text,
  title: requiredName(),
  defectId: text,
  scheduleId: text,
  priority: text,
  openedAt: day,
  vendorName: text,
  laborCostAmount: figure,
  partsCostAmount: figure,
  totalCostAmount: figure,
  notes,
});

/**
 * `passed` has to be given as true or false, so an item nobody looked at cannot go in as either
 * one by omission.
 */
const inspectedItem = v.object({ label: requiredName(), passed: v.boolean() });

export const inspectionInput = v.object({
  ...ofVehicle,
  ...byDriver,
  inspectionType: text,
  inspectedAt: day,
  odometerReading: figure,
  checklist: v.optional(v.pipe(v.array(inspectedItem), v.maxLength(100))),
  photoRefs: fileRefs,
  notes,
});

export const defectInput = v.object({
  ...ofVehicle,
  title: requiredName(),
  severity: text,
  blocksVehicle: flag,
  description: optionalLongText,
  photoRefs: fileRefs,
});

/**
 * `quantity` uses the `litres` shape only for its rule of being above 0; it counts parts, not a
 * volume. Tightening `litres` for fuel would change this field too.
 */
export const partsUsageInput = v.object({
  ...ofVehicle,
  workOrderId: text,
  usageDate: day,
  itemName: requiredName(),
  inventoryItemId: text,
  quantity: litres,
  unitCostAmount: v.optional(unitAmount),
  totalCostAmount: figure,
});

export const complianceInput = v.object({
  ...byDriver,
  documentType: text,
  vehicleId: text,
  referenceNumber: text,
  issuedAt: day,
  expiresAt: day,
  documentRefs: fileRefs,
  notes,
});

export const incidentInput = v.object({
  ...ofVehicle,
  ...byDriver,
  incidentType: text,
  severity: text,
  occurredAt: moment,
  locationText: text,
  description: optionalLongText,
  estimatedCostAmount: figure,
  photoRefs: fileRefs,
});

export const locationInput = v.object({
  name: requiredName(),
  type: text,
  city: text,
  managerName: text,
  status: oneOf('active', 'inactive'),
});

/**
 * `scope` and the two scope ids are optional independently of each other, so read the id that goes
 * with the scope and expect that it may be absent.
 */
export const assignmentInput = v.object({
  userId: requiredText(inBoth(['Choose a member.', 'Chagua mwanatimu.'])),
  userName: text,
  roleKey: requiredText(inBoth(['Choose a role.', 'Chagua jukumu.'])),
  scope: oneOf('tenant', 'branch', 'location'),
  scopeBranchId: text,
  scopeLocationId: text,
});

/**
 * The output type, taken after transforms: `usesFuel` is a boolean here although the form may send
 * text.
 */
type Of<Schema extends v.GenericSchema> = v.InferOutput<Schema>;

/**
 * Fields joined on with `&` are in no input schema, so parsing a form drops them and they have to
 * be set by other code. To let a user enter one, it must move into the schema.
 */
declare module '#contract/fleet/record-types.ts' {
  interface RecordFields {
    vehicle: Of<typeof vehicleInput>;
    driver: Of<typeof driverInput>;
    trip: Of<typeof tripInput>;
    /** One that came out of the company's own tank names its transaction, and has no price. */
    fuel_log: Of<typeof fuelLogInput> & { filledAt?: string; tankTxnId?: string };
    /** `valueTzs` is what its fuel has cost, to the cent. */
    fuel_tank: Of<typeof fuelTankInput> & { valueTzs?: number };
    /**
     * Purchases and issues share one record type, so the fields of both are made optional and
     * `txnType` tells them apart. Even `litres` and `tankId`, required in both forms, may be
     * undefined to a reader.
     */
    fuel_tank_txn: Partial<Of<typeof tankPurchaseInput> & Of<typeof tankIssueInput>> & {
      txnType?: 'purchase' | 'issue';
      accountingInvoiceId?: string;
      /** Of an issue: what a litre counts at while the tank has no purchase for it. */
      assumedCost?: number;
    };
    fuel_anomaly: Of<typeof fuelAnomalyInput>;
    driver_scorecard: Of<typeof scorecardInput>;
    tyre_record: Of<typeof tyreInput>;
    proof_of_delivery: Of<typeof podInput>;
    driver_event: Of<typeof driverEventInput>;
    driver_log: Of<typeof driverLogInput>;
    driver_float: Of<typeof driverFloatInput> & {
      paidAt?: string;
      /** What its cash became once it was handed in: a payment on the trip's invoice, and money held for the customer. */
      paidInvoiceId?: string;
      paymentId?: string;
      advanceId?: string;
    };
    geofence: Of<typeof geofenceInput>;
    vehicle_position: Of<typeof positionInput>;
    vehicle_diagnostic: Of<typeof diagnosticInput>;
    maintenance: Of<typeof maintenanceInput>;
    /**
     * Kept apart from the input because it follows from the last service and the interval, not
     * from what a user types.
     */
    maintenance_schedule: Of<typeof scheduleInput> & { nextDueDate?: string };
    work_order: Of<typeof workOrderInput>;
    inspection_check: Of<typeof inspectionInput>;
    vehicle_defect: Of<typeof defectInput>;
    parts_usage: Of<typeof partsUsageInput> & {
      issuedAt?: string;
      inventoryIssueRef?: string;
      inventoryIssued?: boolean;
    };
    compliance_document: Of<typeof complianceInput>;
    fleet_incident: Of<typeof incidentInput>;
    location: Of<typeof locationInput>;
    role_assignment: Of<typeof assignmentInput>;
  }
}
