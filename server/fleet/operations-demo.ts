/*
 * Fills a demo company with a working fleet: a fuel tank, finished and running trips, workshop
 * jobs, papers and GPS tracks. The crews come from the drivers already on record, and their order
 * decides who gets which story. Most records go in through the API, one after another, because
 * later ones need ids or fuel from earlier ones; invoices and payments are made directly with the
 * context. Dates count from the day of filling, so the data looks current whenever it is made.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { TANK_SIGNATURE_START } from '#contract/fleet/fleet-rules.ts';
import { RECORD_TYPES, type RecordOf, type RecordType } from '#contract/fleet/record-types.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { withTax } from './clearing/job-invoices.ts';
import { recordsOf } from './fleet-store.ts';
import { raiseInvoice } from './record-invoices.ts';
import type { NewRecord } from './register.ts';
import { vehiclesDemo } from './vehicles-demo.ts';

/**
 * Negative offsets lie in the past, here and in hoursFromNow.
 */
const day = (offset: number) => addDays(today(), offset);
const hoursFromNow = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();

const HOME_TOWN = 'Dar es Salaam';

/**
 * Each row holds customer, destination, cargo, distance in km and income, and finishTrip reads
 * them by position. The place of a row matters too: it decides the trip's crew, date, source of
 * fuel, invoice and payment.
 */
const FINISHED_TRIPS = [
  ['Mwananchi Builders', 'Morogoro', 'Cement, 600 bags', 390, 1_650_000],
  ['Tembo Contractors', 'Bagamoyo', 'Aggregate, 20 tonnes', 140, 720_000],
  ['Ruvu Agro Supplies', 'Dodoma', 'Fertiliser, 200 bags', 900, 2_400_000],
  ['Pwani Wholesalers', 'Tanga', 'Roofing sheets', 710, 1_480_000],
  ['Mwananchi Builders', 'Iringa', 'Steel bars, 28 tonnes', 990, 3_200_000],
  ['Tembo Contractors', 'Kibaha', 'Sand, 18 tonnes', 80, 450_000],
] as const;

/**
 * One track for each crew, matched by index, with points as latitude and longitude from oldest to
 * newest. Crews beyond the third have none.
 */
const TRACKS = [
  [
    [-6.85, 39.28],
    [-6.77, 38.92],
    [-6.64, 38.35],
    [-6.82, 37.7],
  ],
  [
    [-6.85, 39.28],
    [-6.66, 39.18],
    [-6.45, 38.91],
  ],
  [[-6.846, 39.283]],
] as const;

interface Fleet extends Pick<DemoCompany, 'api' | 'context'> {
  /**
   * The order is part of the contract: startTrips and visitWorkshop take crews by position.
   */
  crews: Pick<RecordOf<'trip'>, 'vehicleId' | 'driverEmployeeId' | 'driverName'>[];
}

const add = <Type extends RecordType>(api: DemoCompany['api'], type: Type, fields: NewRecord<Type>) =>
  api.post<RecordOf<Type>>(`/api${RECORD_TYPES[type].path}`, fields);

/**
 * The 1,000 L bought here must cover the finished trips that draw from the tank: 115, 265 and 291
 * L, together 671 L. A larger draw would be refused. The purchase is dated 14 days back, before
 * the first of those trips.
 */
async function fillTank({ api }: Fleet): Promise<string> {
  const { tankId } = await add(api, 'fuel_tank', {
    name: 'Kurasini diesel tank',
    fuelType: 'diesel',
    capacityLitres: 5000,
  });
  const { tankTxnId } = await api.post<RecordOf<'fuel_tank_txn'>>('/api/tarvolt360/fuel-tanks/purchase', {
    tankId,
    litres: 1000,
    amountTzs: 2_900_000,
    vendorName: 'Pwani Petroleum',
    txnDate: day(-14),
  });
  // The signature ties this expense to the purchase. Without it, the link request below would be
  // refused, as it looks for an expense with this very signature.
  const { invoiceId } = await api.post<{ invoiceId: string }>('/api/accounting/invoices', {
    documentType: 'expense',
    status: 'paid',
    customerName: 'Pwani Petroleum',
    issueDate: day(-14),
    origin_signature: TANK_SIGNATURE_START + tankTxnId,
    lines: [{ description: 'Fuel purchase 1000L', unitPrice: 2_900_000, category: 'fuel' }],
  });
  await api.post('/api/tarvolt360/fuel-tanks/purchase', {
    tankTxnId,
    accountingInvoiceId: invoiceId,
    linkOnly: true,
  });
  return tankId;
}

async function finishTrip(
  { api, context, crews }: Fleet,
  tankId: string,
  index: number,
  trip: (typeof FINISHED_TRIPS)[number],
) {
  const [customerName, destination, cargoDetails, distance, incomeAmount] = trip;
  // Starts again with the first crew when the trips outnumber the crews: with four crews, the
  // fifth and sixth trips go to the first and second.
  const crew = crews[index % crews.length];
  // Steps of 9,100 km are longer than any trip in the table, so a vehicle that drives twice never
  // shows a lower mileage later. The third trip runs from 136,200 to 137,100.
  const startingMileage = 118_000 + index * 9100;
  // Gives 11 days ago for the first trip and yesterday for the sixth.
  const tripDate = day(index * 2 - 11);
  // Reckons 3.4 km to the litre, so 390 km take 115 L.
  const litres = Math.round(distance / 3.4);
  const { tripId } = await add(api, 'trip', {
    ...crew,
    customerName,
    origin: HOME_TOWN,
    destination,
    cargoDetails,
    incomeAmount,
    tripDate,
    startingMileage,
    endingMileage: startingMileage + distance,
    driverAllowanceAmount: 50_000,
    nightAllowanceAmount: distance > 500 ? 40_000 : 0,
    status: 'completed',
  });
  // Trips take turns between the tank and a station. The issue route writes its own fuel log, so
  // only the station branch adds one by hand.
  if (index % 2 === 0)
    await api.post('/api/tarvolt360/fuel-tanks/issue', {
      ...crew,
      tankId,
      tripId,
      litres,
      txnDate: tripDate,
      odometerReading: startingMileage,
    });
  else
    await add(api, 'fuel_log', {
      ...crew,
      tripId,
      litres,
      costPerLitre: 2980,
      fuelDate: tripDate,
      fuelStation: 'Ubungo Service Station',
      odometerReading: startingMileage,
    });
  // Four trips are invoiced and the first three get a payment, dated three, two and one days ago,
  // each after its invoice. The fourth is left without one.
  if (index < 4) {
    const ref = { recordType: 'trip', recordId: tripId } as const;
    const line = {
      description: `${HOME_TOWN} → ${destination}: ${cargoDetails}`,
      quantity: 1,
      unitPrice: incomeAmount,
    };
    const lines = withTax(context, ref, [line]);
    const invoice = raiseInvoice(context, ref, { customerName, issueDate: tripDate, lines });
    if (index < 3) payDocument(context, invoice, { paidAmount: incomeAmount, paymentDate: day(index - 3) });
  }
  // The hours assume 55 km/h but are capped by a limit that grows with the index: the first trip
  // gives 7 hours, while the third would give 16 and is held to 9.
  const { driverLogId } = await add(api, 'driver_log', {
    ...crew,
    logDate: tripDate,
    dutyStatus: 'driving',
    drivingHours: Math.min(Math.round(distance / 55), 8 + index / 2),
    distanceKm: distance,
  });
  const closed = { recordType: 'driver_log', recordId: driverLogId, status: 'closed' };
  // The last trip's log is not closed, so the demo also has one that is still going.
  if (index < FINISHED_TRIPS.length - 1) await api.post('/api/tarvolt360/records/transition', closed);
  if (index < 2)
    await add(api, 'proof_of_delivery', { tripId, recipientName: index === 0 ? 'Zainabu Mfinanga' : 'John Kessy' });
  // Below crews.length the index is also the crew's own position, so no crew gets a second
  // scorecard when it drives again. The scores fall from crew to crew.
  if (index < crews.length)
    await add(api, 'driver_scorecard', {
      ...crew,
      periodEnd: today(),
      tripCount: 9 - index,
      safetyScore: 92 - index * 6,
      fuelScore: 86 - index * 3,
      complianceScore: 95,
      overallScore: 91 - index * 3,
      trend: index < 2 ? 'improving' : 'stable',
    });
}

async function startTrips({ api, crews: [scania, howo] }: Fleet) {
  const { tripId } = await add(api, 'trip', {
    ...scania,
    customerName: 'Ruvu Agro Supplies',
    origin: HOME_TOWN,
    destination: 'Mbeya',
    cargoDetails: 'Fertiliser, 560 bags',
    incomeAmount: 4_600_000,
    driverAllowanceAmount: 90_000,
    promisedAt: hoursFromNow(20),
    stops: [{ name: HOME_TOWN }, { name: 'Mbeya' }, { name: 'Morogoro' }, { name: 'Iringa' }],
    status: 'in_progress',
  });
  // Promised three hours ago and still in progress, so this trip is running late.
  await add(api, 'trip', {
    ...howo,
    customerName: 'Tembo Contractors',
    origin: HOME_TOWN,
    destination: 'Bagamoyo',
    cargoDetails: 'Aggregate, 20 tonnes',
    incomeAmount: 720_000,
    promisedAt: hoursFromNow(-3),
    priority: 'high',
    status: 'in_progress',
  });
  // Has no crew yet, unlike the two trips above.
  await add(api, 'trip', {
    customerName: 'Pwani Wholesalers',
    origin: HOME_TOWN,
    destination: 'Moshi',
    cargoDetails: 'Tiles, 14 pallets',
    incomeAmount: 2_100_000,
    tripDate: day(2),
    promisedAt: hoursFromNow(70),
    status: 'scheduled',
  });
  await add(api, 'driver_float', {
    ...scania,
    tripId,
    floatType: 'fuel_float',
    amount: 600_000,
    method: 'mobile_money',
    provider: 'mpesa',
    entryDate: today(),
    status: 'disbursed',
  });
  await add(api, 'driver_float', {
    ...howo,
    floatType: 'cod_collection',
    amount: 450_000,
    method: 'cash',
    entryDate: day(-1),
    status: 'collected',
  });
  await add(api, 'driver_event', {
    ...howo,
    eventType: 'speeding',
    occurredAt: hoursFromNow(-30),
    notes: '96 km/h near Bunju',
  });
  await add(api, 'fuel_anomaly', {
    ...howo,
    anomalyType: 'overconsumption',
    severity: 'medium',
    variancePercent: 18,
    fuelStation: 'Ubungo Service Station',
  });
}

async function visitWorkshop({ api, crews: [scania, howo, fuso, isuzu] }: Fleet) {
  await add(api, 'maintenance', {
    ...fuso,
    issue: 'Oil and filter change',
    maintenanceType: 'service',
    costAmount: 380_000,
    vendorName: 'Tabata Motors',
    maintenanceDate: day(-8),
    status: 'completed',
  });
  await add(api, 'maintenance', {
    ...scania,
    issue: 'Air conditioner regas',
    maintenanceType: 'repair',
    costAmount: 150_000,
    vendorName: 'Tabata Motors',
  });
  await add(api, 'maintenance_schedule', {
    ...fuso,
    scheduleName: '10,000 km service',
    intervalDays: 90,
    intervalKm: 10_000,
    lastServiceDate: day(-8),
  });
  // Last done 56 days ago with an interval of 60, so it falls due in 4 days; the service above has
  // 82 days left.
  await add(api, 'maintenance_schedule', {
    ...howo,
    scheduleName: 'Hydraulics check',
    intervalDays: 60,
    lastServiceDate: day(-56),
  });
  await add(api, 'inspection_check', {
    ...fuso,
    inspectionType: 'pre_trip',
    checklist: ['Brakes', 'Tyres', 'Lights'].map((label) => ({ label, passed: true })),
  });
  // The defect, the work order and the parts form a chain, each needing the id of the one before.
  // The repair comes to 120,000 for labour and 290,000 for two brake shoe sets.
  const { defectId } = await add(api, 'vehicle_defect', {
    ...isuzu,
    title: 'Rear brakes worn',
    severity: 'high',
    blocksVehicle: true,
  });
  const { workOrderId } = await add(api, 'work_order', {
    ...isuzu,
    defectId,
    title: 'Replace rear brake shoes',
    vendorName: 'Tabata Motors',
    laborCostAmount: 120_000,
  });
  await add(api, 'parts_usage', {
    ...isuzu,
    workOrderId,
    itemName: 'Brake shoe set',
    quantity: 2,
    unitCostAmount: 145_000,
  });
  await add(api, 'tyre_record', {
    ...scania,
    position: 'Front left',
    brand: '315/80 R22.5',
    serialNumber: 'TY-40218',
    installedAt: day(-5),
    treadDepthMm: 16,
    costAmount: 820_000,
  });
  await add(api, 'fleet_incident', {
    ...fuso,
    incidentType: 'accident',
    severity: 'minor',
    occurredAt: hoursFromNow(-150),
    locationText: 'Kimara',
    description: 'Side mirror broken in traffic',
    estimatedCostAmount: 90_000,
  });
  await add(api, 'vehicle_diagnostic', { ...howo, faultCode: 'P0217' });
}

async function filePapersAndTracks({ api, crews }: Fleet) {
  for (const [index, { vehicleId }] of crews.entries()) {
    // Insurance runs out after 12 days for the first crew's vehicle and 80 days later for each
    // next one, so only the first is close to its end.
    await add(api, 'compliance_document', {
      vehicleId,
      documentType: 'insurance',
      referenceNumber: `MV-7741${index}`,
      expiresAt: day(12 + index * 80),
    });
    await add(api, 'compliance_document', {
      vehicleId,
      documentType: 'latra_permit',
      referenceNumber: `LAT-2209${index}`,
      expiresAt: day(140 + index * 30),
    });
    // Points are sent oldest first: the first is 4 hours old and standing still, and each next one
    // is an hour later and 22 km/h faster.
    for (const [step, [lat, lng]] of (TRACKS[index] ?? []).entries()) {
      await api.post('/api/tarvolt360/telematics/ingest', {
        vehicleId,
        lat,
        lng,
        speedKmh: step * 22,
        source: 'GPS tracker',
        recordedAt: hoursFromNow(step - 4),
      });
    }
  }
  // The first track leaves this circle: its last point lies about 155 km west of the centre. The
  // other tracks stay within the 70 km.
  await add(api, 'geofence', {
    name: 'Coast Region',
    zoneType: 'other',
    centerLat: -6.8,
    centerLng: 39.1,
    radiusKm: 70,
    alertOnExit: true,
  });
}

export const operationsDemo = defineDemo({
  name: 'fleet-operations',
  needs: [vehiclesDemo],
  async fill({ api, context }) {
    // Relies on the drivers that vehiclesDemo must have made before; at least four are needed,
    // since the workshop step names four crews.
    const crews = recordsOf('driver')
      .list(context)
      .map((driver) => ({
        vehicleId: driver.defaultVehicleId,
        driverEmployeeId: driver.driverId,
        driverName: driver.fullName,
      }));
    const fleet = { api, context, crews };
    const tankId = await fillTank(fleet);
    // Trips are finished one at a time and after the tank is filled, because every second one
    // draws on the same balance.
    for (const [index, trip] of FINISHED_TRIPS.entries()) await finishTrip(fleet, tankId, index, trip);
    await startTrips(fleet);
    await visitWorkshop(fleet);
    await filePapersAndTracks(fleet);
  },
});
