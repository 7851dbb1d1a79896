import type { Stamps } from '../record-stamps.ts';

export const MODE_ORDER = ['fleet', 'clearing', 'rental', 'sales'] as const;
export type Mode = (typeof MODE_ORDER)[number];

/** What the server calls each mode. */
export const MODE_API = {
  fleet: 'fleet_management',
  clearing: 'clearing_forwarding',
  rental: 'car_rental',
  sales: 'vehicle_sales',
} as const;
export type ApiMode = (typeof MODE_API)[Mode];

function kept<const Path extends string, const List extends string, const Id extends string>(
  mode: Mode,
  path: Path,
  list: List,
  id: Id,
) {
  return { mode, path: `/tarvolt360/${path}` as const, list, id };
}

/** Every kind of record: the mode whose screens keep it, its path, the key of its list, and its id field. */
export const RECORD_TYPES = {
  vehicle: kept('fleet', 'vehicles', 'vehicles', 'vehicleId'),
  driver: kept('fleet', 'drivers', 'drivers', 'driverId'),
  trip: kept('fleet', 'trips', 'trips', 'tripId'),
  fuel_log: kept('fleet', 'fuel-logs', 'fuelLogs', 'fuelLogId'),
  fuel_tank: kept('fleet', 'fuel-tanks', 'fuelTanks', 'tankId'),
  fuel_tank_txn: kept('fleet', 'fuel-tank-transactions', 'tankTransactions', 'tankTxnId'),
  fuel_anomaly: kept('fleet', 'fuel-anomalies', 'fuelAnomalies', 'anomalyId'),
  driver_scorecard: kept('fleet', 'driver-scorecards', 'driverScorecards', 'scorecardId'),
  tyre_record: kept('fleet', 'tyre-records', 'tyreRecords', 'tyreId'),
  proof_of_delivery: kept('fleet', 'proofs-of-delivery', 'proofsOfDelivery', 'podId'),
  driver_event: kept('fleet', 'driver-events', 'driverEvents', 'eventId'),
  driver_log: kept('fleet', 'driver-logs', 'driverLogs', 'driverLogId'),
  driver_float: kept('fleet', 'driver-floats', 'driverFloats', 'driverFloatId'),
  geofence: kept('fleet', 'geofences', 'geofences', 'geofenceId'),
  vehicle_position: kept('fleet', 'vehicle-positions', 'vehiclePositions', 'vehiclePositionId'),
  vehicle_diagnostic: kept('fleet', 'vehicle-diagnostics', 'vehicleDiagnostics', 'vehicleDiagnosticId'),
  maintenance: kept('fleet', 'maintenance-records', 'maintenanceRecords', 'maintenanceId'),
  maintenance_schedule: kept('fleet', 'maintenance-schedules', 'maintenanceSchedules', 'scheduleId'),
  work_order: kept('fleet', 'work-orders', 'workOrders', 'workOrderId'),
  inspection_check: kept('fleet', 'inspection-checks', 'inspectionChecks', 'inspectionId'),
  vehicle_defect: kept('fleet', 'vehicle-defects', 'vehicleDefects', 'defectId'),
  parts_usage: kept('fleet', 'parts-usage', 'partsUsage', 'partsUsageId'),
  compliance_document: kept('fleet', 'compliance-documents', 'complianceDocuments', 'complianceDocumentId'),
  fleet_incident: kept('fleet', 'fleet-incidents', 'fleetIncidents', 'incidentId'),
  location: kept('fleet', 'locations', 'locations', 'locationId'),
  role_assignment: kept('fleet', 'role-assignments', 'roleAssignments', 'assignmentId'),
  clearing_job: kept('clearing', 'clearing-jobs', 'clearingJobs', 'clearingJobId'),
  clearing_package: kept('clearing', 'clearing-packages', 'clearingPackages', 'packageId'),
  clearing_rate_card: kept('clearing', 'clearing-rate-cards', 'clearingRateCards', 'rateCardId'),
  clearing_quotation: kept('clearing', 'clearing-quotations', 'clearingQuotations', 'quotationId'),
  clearing_charge: kept('clearing', 'clearing-charges', 'clearingCharges', 'chargeId'),
  client_ledger_entry: kept('clearing', 'client-ledger', 'clientLedger', 'ledgerEntryId'),
  customs_declaration: kept('clearing', 'customs-declarations', 'customsDeclarations', 'declarationId'),
  customs_hs_line: kept('clearing', 'customs-hs-lines', 'customsHsLines', 'hsLineId'),
  customs_milestone: kept('clearing', 'customs-milestones', 'customsMilestones', 'milestoneId'),
  customs_bond: kept('clearing', 'customs-bonds', 'customsBonds', 'customsBondId'),
  cargo_permit: kept('clearing', 'cargo-permits', 'cargoPermits', 'cargoPermitId'),
  broker_credential: kept('clearing', 'broker-credentials', 'brokerCredentials', 'brokerCredentialId'),
  insurance_claim: kept('rental', 'insurance-claims', 'insuranceClaims', 'insuranceClaimId'),
  rental_booking: kept('rental', 'rental-bookings', 'rentalBookings', 'bookingId'),
  rental_rate_plan: kept('rental', 'rental-rate-plans', 'rentalRatePlans', 'ratePlanId'),
  rental_kyc_document: kept('rental', 'rental-kyc-documents', 'rentalKycDocuments', 'kycDocumentId'),
  rental_contract: kept('rental', 'rental-contracts', 'rentalContracts', 'rentalContractId'),
  rental_deposit: kept('rental', 'rental-deposits', 'rentalDeposits', 'rentalDepositId'),
  rental_extra: kept('rental', 'rental-extras', 'rentalExtras', 'rentalExtraId'),
  rental_damage_map: kept('rental', 'rental-damage-maps', 'rentalDamageMaps', 'rentalDamageMapId'),
  handover_check: kept('rental', 'handover-checks', 'handoverChecks', 'handoverCheckId'),
  return_check: kept('rental', 'return-checks', 'returnChecks', 'returnCheckId'),
  damage_record: kept('rental', 'damage-records', 'damageRecords', 'damageId'),
  sales_vehicle: kept('sales', 'sales-vehicles', 'salesVehicles', 'salesVehicleId'),
  installment_plan: kept('sales', 'installment-plans', 'installmentPlans', 'planId'),
  sales_agreement: kept('sales', 'sales-agreements', 'salesAgreements', 'agreementId'),
  sales_payment: kept('sales', 'sales-payments', 'salesPayments', 'paymentId'),
  repossession: kept('sales', 'repossessions', 'repossessions', 'repossessionId'),
};
export type RecordType = keyof typeof RECORD_TYPES;
export type IdField<Type extends RecordType> = (typeof RECORD_TYPES)[Type]['id'];

function isRecordType(name: string): name is RecordType {
  return Object.hasOwn(RECORD_TYPES, name);
}

export const ALL_RECORD_TYPES = Object.keys(RECORD_TYPES).filter(isRecordType);

/** The statuses that may be chosen by hand, in the order offered. */
export const STATUS_FLOW: Partial<Record<RecordType, readonly string[]>> = {
  trip: ['draft', 'scheduled', 'assigned', 'in_progress', 'completed', 'cancelled'],
  fuel_log: ['cancelled'],
  fuel_tank_txn: ['cancelled'],
  tyre_record: ['in_service', 'spare', 'retreaded', 'scrapped', 'cancelled'],
  parts_usage: ['cancelled'],
  clearing_job: [
    'new_job',
    'awaiting_documents',
    'documents_submitted',
    'awaiting_assessment',
    'customs_processing',
    'duty_payment_pending',
    'release_pending',
    'released',
    'delivery_arranged',
    'completed',
    'cancelled',
  ],
  maintenance: ['requested', 'approved', 'in_progress', 'completed', 'cancelled'],
  work_order: ['open', 'approved', 'in_progress', 'waiting_parts', 'completed', 'cancelled'],
  vehicle_defect: ['open', 'work_order_created', 'in_repair', 'resolved', 'deferred'],
  fleet_incident: ['reported', 'claim_open', 'repairing', 'closed', 'cancelled'],
  compliance_document: ['valid', 'expiring', 'expired', 'missing'],
  rental_booking: ['draft', 'confirmed', 'handover_due', 'active', 'return_due', 'returned', 'completed', 'cancelled'],
  rental_contract: ['draft', 'sent', 'signed', 'void'],
  rental_deposit: ['requested', 'initiated', 'held', 'captured', 'released', 'refunded', 'forfeited'],
  rental_extra: ['draft', 'confirmed', 'waived'],
  damage_record: ['reported', 'assessed', 'charged', 'resolved', 'waived'],
  driver_log: ['open', 'on_duty', 'driving', 'rest', 'closed'],
  customs_bond: ['active', 'utilized', 'released', 'expired', 'cancelled'],
  cargo_permit: ['required', 'applied', 'approved', 'rejected', 'expired'],
  broker_credential: ['valid', 'expiring', 'expired', 'suspended'],
  insurance_claim: ['open', 'submitted', 'assessed', 'approved', 'paid', 'rejected', 'closed'],
  geofence: ['active', 'inactive'],
  driver_float: ['requested', 'disbursed', 'collected', 'reconciled', 'cancelled'],
  vehicle_diagnostic: ['active', 'acknowledged', 'cleared'],
  sales_vehicle: ['in_stock', 'withdrawn'],
  installment_plan: ['active', 'inactive'],
  repossession: ['notice_issued', 'scheduled', 'repossessed', 'redeemed', 'resold', 'written_off', 'cancelled'],
};

/** The statuses that a record never leaves by hand. */
const FINAL_STATUSES: Partial<Record<RecordType, readonly string[]>> = {
  trip: ['cancelled'],
  fuel_log: ['cancelled'],
  fuel_tank_txn: ['cancelled'],
  tyre_record: ['cancelled'],
  parts_usage: ['cancelled'],
  clearing_job: ['completed', 'cancelled'],
  clearing_quotation: ['converted'],
  maintenance: ['cancelled'],
  work_order: ['cancelled'],
  fleet_incident: ['cancelled'],
  rental_booking: ['completed', 'cancelled'],
  rental_contract: ['void'],
  rental_deposit: ['released', 'refunded'],
  driver_float: ['cancelled'],
  sales_vehicle: ['reserved', 'sold_contract', 'sold_cash', 'settled', 'transferred'],
  sales_agreement: ['cancelled', 'repossessed'],
  repossession: ['redeemed', 'resold', 'written_off', 'cancelled'],
};

export const hasFinalStatus = (type: RecordType, { status = '' }: { status?: string | undefined }): boolean =>
  FINAL_STATUSES[type]?.includes(status) ?? false;

/** Each form, and the type of record that it makes. Of two forms of one type, the first also edits. */
export const FORM_KINDS = {
  vehicle: 'vehicle',
  location: 'location',
  roleAssignment: 'role_assignment',
  trip: 'trip',
  fuel: 'fuel_log',
  fuelTank: 'fuel_tank',
  fuelTankPurchase: 'fuel_tank_txn',
  fuelTankIssue: 'fuel_tank_txn',
  fuelAnomaly: 'fuel_anomaly',
  driver: 'driver',
  driverScorecard: 'driver_scorecard',
  tyreRecord: 'tyre_record',
  pod: 'proof_of_delivery',
  driverEvent: 'driver_event',
  driverLog: 'driver_log',
  geofence: 'geofence',
  driverFloat: 'driver_float',
  vehicleDiagnostic: 'vehicle_diagnostic',
  maintenance: 'maintenance',
  vehicleExpense: 'maintenance',
  maintenanceSchedule: 'maintenance_schedule',
  workOrder: 'work_order',
  inspection: 'inspection_check',
  vehicleDefect: 'vehicle_defect',
  partsUsage: 'parts_usage',
  compliance: 'compliance_document',
  incident: 'fleet_incident',
  clearing: 'clearing_job',
  clearingPackage: 'clearing_package',
  rateCard: 'clearing_rate_card',
  clearingQuotation: 'clearing_quotation',
  clearingCharge: 'clearing_charge',
  clientLedger: 'client_ledger_entry',
  customsDeclaration: 'customs_declaration',
  customsHsLine: 'customs_hs_line',
  customsMilestone: 'customs_milestone',
  cargoPermit: 'cargo_permit',
  customsBond: 'customs_bond',
  brokerCredential: 'broker_credential',
  insuranceClaim: 'insurance_claim',
  ratePlan: 'rental_rate_plan',
  kyc: 'rental_kyc_document',
  rentalContract: 'rental_contract',
  rentalDeposit: 'rental_deposit',
  rentalExtra: 'rental_extra',
  damageMap: 'rental_damage_map',
  handover: 'handover_check',
  return: 'return_check',
  damage: 'damage_record',
  rental: 'rental_booking',
  salesVehicle: 'sales_vehicle',
  installmentPlan: 'installment_plan',
  salesAgreement: 'sales_agreement',
  salesCash: 'sales_agreement',
  salesPayment: 'sales_payment',
  repossession: 'repossession',
} as const satisfies Record<string, RecordType>;
export type FormKind = keyof typeof FORM_KINDS;

export function formKindOf(type: RecordType): FormKind | undefined {
  return Object.keys(FORM_KINDS)
    .filter((name): name is FormKind => name in FORM_KINDS)
    .find((kind) => FORM_KINDS[kind] === type);
}

const FILED_UNDER_FLEET = new Set<RecordType>(['customs_bond', 'cargo_permit', 'broker_credential', 'insurance_claim']);

/** The mode that a request about the record names, which for a few types is not the one that shows them. */
export function modeForRecord(type: RecordType): ApiMode {
  return MODE_API[FILED_UNDER_FLEET.has(type) ? 'fleet' : RECORD_TYPES[type].mode];
}

export interface FleetRecord extends Partial<Stamps> {
  status?: string | undefined;
  branchId?: string | undefined;
  locationId?: string | undefined;
  /** Of a trip or a hire with an invoice: its revenue as the books have it, in shillings. */
  earnedAmount?: number | undefined;
}

/** The fields of each type, besides its id and those of every record. Each mode declares its own types here. */
export interface RecordFields {}

export type FieldsOf<Type extends RecordType> = Type extends keyof RecordFields ? RecordFields[Type] : unknown;
export type RecordOf<Type extends RecordType> = FleetRecord & Record<IdField<Type>, string> & FieldsOf<Type>;

/** For code that serves every type: a field as a text, empty when it is none. */
export function textIn(record: object | undefined, field: string): string {
  const value: unknown = record && Reflect.get(record, field);
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

export function numberIn(record: object | undefined, field: string): number {
  return Number(textIn(record, field)) || 0;
}

export function listIn(record: object | undefined, field: string): unknown[] {
  const value: unknown = record && Reflect.get(record, field);
  return Array.isArray(value) ? value : [];
}

/** The first of these fields that is filled in. */
export function firstTextIn(record: object | undefined, ...fields: string[]): string {
  return fields.map((field) => textIn(record, field)).find(Boolean) ?? '';
}

/** What the customer pays for a record, VAT included. */
export function billableAmount(record: object): number {
  const amount = firstTextIn(
    record,
    'customerChargeAmount',
    'estimatedChargeAmount',
    'totalAmount',
    'amount',
    'chargeAmount',
    'incomeAmount',
    'costAmount',
    'totalCost',
  );
  return Number(amount) || 0;
}

export function recordId(record: object, type: RecordType): string {
  return textIn(record, RECORD_TYPES[type].id);
}
