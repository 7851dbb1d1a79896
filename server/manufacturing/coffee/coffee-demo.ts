/*
 * Fills a demo company with twelve days of coffee work, from growers and purchases through milling
 * to sales and sign-off. Steps are recorded through recordAction, and later ones lean on what it
 * stores: batches go by CB-0001 and CB-0002 in the order of the intakes, and the movement and
 * release references are read back from the answer. Moving or inserting an intake therefore upsets
 * the steps after it.
 */
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import { type Details, detailText } from '#contract/manufacturing/action.ts';
import { CERTIFIABLE_TYPES } from '#contract/manufacturing/coffee/chain.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { defineDemo, workingDays } from '#server/platform/demo.ts';
import { writeBlob } from '#server/tenants/blobs.ts';
import { type ActionRecord, liveActions } from '../action-records.ts';
import { recordAction } from '../record-action.ts';
import { certify } from '../shared-mode/certification.ts';
import { storedSettings } from './coffee-rights.ts';
import { decideMovement } from './movements.ts';

/** Records a step so many days ago, and answers its stored details. */
type RecordOn = (daysAgo: number, step: string, details: Details) => Details;

const MILL = { id: 'loc-mbozi', name: 'Mbozi Mill', kind: 'factory' };
const STORE = { id: 'loc-mbeya', name: 'Mbeya Warehouse', kind: 'warehouse' };

/**
 * Name, village and phone, in the order in which buy takes them apart. The const assertion keeps
 * each row a fixed triple, so the names can be picked out below as plain strings.
 */
const GROWERS = [
  ['Neema Mwakyusa', 'Iyula', '0754 210 331'],
  ['Yohana Sichone', 'Isansa', '0762 884 105'],
  ['Tumaini Mwashambwa', 'Igamba', '0715 402 977'],
] as const;

const [[NEEMA], [YOHANA], [TUMAINI]] = GROWERS;

function buy(record: RecordOn): void {
  for (const [name, Village, Phone] of GROWERS) record(12, 'farmer', { 'Farmer name': name, Village, Phone });
  const terms = { Season: today().slice(0, 4), 'Expected yield per acre (kg)': 600, 'Agreed price per kg (TZS)': 1200 };
  record(12, 'farm-contract', { ...terms, Farmer: NEEMA, Plot: 'Iyula 4', 'Area (acres)': 2 });
  record(12, 'farmer-advance', { Farmer: NEEMA, 'Given as': 'Fertiliser', 'Amount (TZS)': 140_000 });
  record(11, 'field-visit', { Farmer: NEEMA, Officer: 'Baraka Mushi', Findings: 'Even ripening, little rust' });
  // Permit and weighbridge share these fields, so both speak of one lorry: 1000 kg declared and
  // 986 weighed, 14 short. The driver settles 10 of them, which leaves 4.
  const lorry = { 'Permit ref': 'MBZ-2291', Driver: 'Juma Kalinga', 'Vehicle reg': 'T482 DKL', 'Declared kg': 1000 };
  record(10, 'permit', { ...lorry, Origin: 'Iyula' });
  record(10, 'weighbridge', { ...lorry, 'Actual kg': 986 });
  record(8, 'driver-liability', { Driver: lorry.Driver, 'Settled kg': 10, Notes: 'Taken off his pay' });
  const arabica = { 'Crop type': 'arabica', 'Supplier class': 'private', 'Bag type': 'Sisal' };
  // Names no batch and is the first intake, so it opens CB-0001. It has to stay ahead of the
  // parchment.
  record(10, 'cherry-intake', { ...arabica, Farmer: NEEMA, 'Cherry kg': 986, 'Price per kg (TZS)': 1200 });
  const consigned = { ...arabica, 'Settlement type': 'consignment', 'Intake moisture %': 14 };
  // Opens CB-0002, and the next intake names that batch to join it. Together they bring 420 + 280
  // = 700 kg before deductions, of which 680 are dried again in mill.
  record(9, 'parchment-intake', { ...consigned, Farmer: YOHANA, 'Parchment kg': 420 });
  record(9, 'parchment-intake', { ...consigned, Farmer: TUMAINI, 'Parchment kg': 280, Batch: 'CB-0002' });
  record(7, 'external-purchase', {
    Vendor: 'Ileje AMCOS',
    Stage: 'Green Coffee (Raw Beans)',
    'Crop type': 'arabica',
    Grade: 'AB',
    Kg: 120,
    'Price per kg (TZS)': 8200,
    'Payment method': 'Bank transfer',
  });
}

function mill(record: RecordOn): void {
  const [first, second] = [{ Batch: 'CB-0001' }, { Batch: 'CB-0002' }];
  const beds = { 'Drying method': 'Raised beds' };
  record(9, 'wet-mill', {
    ...first,
    'Cherry input kg': 980,
    'Pulped kg': 440,
    Method: 'Washed',
    'Estimated output kg': 160,
  });
  record(8, 'redry', {
    ...second,
    ...beds,
    'Parchment kg in': 680,
    'Parchment kg out': 662,
    'Moisture % before': 14,
    'Moisture % after': 11.5,
    Days: 2,
  });
  record(7, 'drying', { ...first, ...beds, 'Day number': 2, 'Moisture %': 24 });
  // The 200 kg of dry weight are just what the milling of this batch takes in.
  record(6, 'drying', { ...first, ...beds, 'Day number': 4, 'Moisture %': 11.4, 'Dry weight kg': 200 });
  record(6, 'warehouse-intake', {
    ...second,
    'Parchment kg': 662,
    'Storage location': 'Bay 2',
    'Moisture % at intake': 11.5,
  });
  record(5, 'milling', { ...first, 'Parchment kg in': 200, 'Green bean kg out': 158 });
  record(5, 'milling', { ...second, 'Parchment kg in': 600, 'Green bean kg out': 480 });
  // The two grades share out all that was milled: 300 + 180 = 480 kg. Of the 662 kg of parchment
  // in the warehouse 600 were milled, so 62 stay behind.
  record(5, 'grading', { ...second, Grade: 'AA', 'Grade kg': 300, 'Defect count': 4 });
  record(5, 'grading', { ...second, Grade: 'AB', 'Grade kg': 180, 'Defect count': 9 });
  record(4, 'cupping', { ...second, Score: 85.5, Cupper: 'Asha Mwakalinga', 'Flavour notes': 'Blackcurrant, citrus' });
  record(4, 'bagging', { ...second, Grade: 'AA', 'Bag standard': 'Export jute 60 kg', 'Bag count': 5 });
  record(4, 'retention', { ...second, Result: 'pass', 'Tested by': 'Asha Mwakalinga' });
  record(4, 'transit-hold', {
    ...second,
    'Bag count': 2,
    Kg: 120,
    'Held at': 'Makambako checkpoint',
    Reason: 'Cess receipt asked for',
  });
  record(4, 'custody-handoff', { ...second, 'Bag count': 5, 'Handed to': 'Elia Mgaya', Acknowledged: 'yes' });
  // Takes 50 of the 158 kg of green coffee, which leaves 108 for the 100 kg that the second
  // movement request asks for. Of the 42 kg roasted 20 are ground, enough for the 10 kg of ground
  // coffee sold later.
  record(4, 'roasting', { ...first, 'Green kg in': 50, 'Roasted kg out': 42, 'Roast level': 'Medium' });
  record(4, 'grinding', { ...first, 'Roasted kg in': 20, 'Ground kg out': 19.8, Grind: 'Medium' });
}

function moveAndSell(context: MemberContext, record: RecordOn): void {
  const route = {
    Stage: 'Green Coffee (Raw Beans)',
    'From location ID': MILL.id,
    'From location': MILL.name,
    'To location ID': STORE.id,
    'To location': STORE.name,
  };
  const request = record(0, 'movement-request', {
    ...route,
    Batch: 'CB-0002',
    Grade: 'AB',
    Kg: 180,
    Reason: 'For the auction',
  });
  // The request is given its Movement ID when it is recorded, and the decision, the dispatch and
  // the receipt have to carry it.
  const movement = { 'Movement ID': detailText(request, 'Movement ID') };
  // Has to come before the dispatch, which is refused while the request is not approved.
  decideMovement(context, { movementId: movement['Movement ID'], decision: 'approved', remarks: '', approvedKg: 0 });
  // 183 kg gross less 3 tare are the 180 requested. 177 arrive, so the movement shows a loss of 3
  // kg.
  record(0, 'movement-dispatch', { ...movement, 'Gross kg': 183, 'Tare kg': 3, Driver: 'Juma Kalinga' });
  record(0, 'movement-receipt', { ...movement, 'Net kg': 177 });
  // Gets no decision here, so the demo also has a request that still waits for one.
  record(0, 'movement-request', { ...route, Batch: 'CB-0001', Kg: 100, Reason: 'Room for the next milling' });

  const deal = { Buyer: 'Southern Highlands Exporters', Batch: 'CB-0002', Grade: 'AA' };
  // The order is recorded while this object is built, because the shipment and the sale both need
  // the reference that it is given.
  const order = {
    'Release ref': record(0, 'release-order', { ...deal, 'Ordered kg': 300, 'Required date': addDays(today(), 7) })[
      'Release ref'
    ],
  };
  // Three bags of 60 kg. Of the 300 kg ordered, 120 are still to be shipped.
  record(0, 'release-fulfil', { ...order, 'Released kg': 180, 'Bag count': 3 });
  record(0, 'sale', {
    ...deal,
    ...order,
    Channel: 'export',
    'Kg sold': 180,
    'Price per kg (TZS)': 11_500,
    'Payment method': 'Bank transfer',
  });
  // The revenue is that of the export sale above: 180 kg at 11,500 make 2,070,000. Less 160,000 of
  // costs and 210,000 of margin, 1,700,000 is left for the growers.
  record(0, 'consignment-settlement', {
    Batch: 'CB-0002',
    'Sale revenue (TZS)': 2_070_000,
    'Buyer costs (TZS)': 160_000,
    'Buyer margin (TZS)': 210_000,
    'Payment method': 'Bank transfer',
  });
  record(0, 'sale', {
    Buyer: 'Mbeya Peak Hotel',
    Stage: 'Ground Coffee',
    'Kg sold': 10,
    'Price per kg (TZS)': 24_000,
    'Payment method': 'Cash',
  });
}

/** All but the latest steps have been signed off, and one is to be done again. */
function signOff(context: MemberContext): void {
  // Strictly before that day: a step made four days ago stays pending, one made five days ago gets
  // its verdict.
  const isOld = ({ createdAt }: ActionRecord) => calendarDay(createdAt) < addDays(today(), -4);
  for (const action of liveActions(context, ...CERTIFIABLE_TYPES).filter(isOld)) {
    // A return has to carry remarks, or it is refused with remarks_required.
    const isDoubtful = detailText(action.details, 'Grade') === 'AB';
    const verdict = {
      decision: isDoubtful ? 'returned' : 'certified',
      remarks: isDoubtful ? 'Count the defects again' : '',
    } as const;
    certify(context, CERTIFIABLE_TYPES, { actionId: action.actionId, ...verdict });
  }
}

export const coffeeDemo = defineDemo({
  name: 'manufacturing-coffee',
  fill({ context }) {
    const blank = { parentId: '', address: '', phone: '', notes: '' };
    writeBlob(context, 'mfg-locations', {
      locations: [MILL, STORE].map((place, createdAt) => ({ ...place, ...blank, createdAt })),
    });
    // Saved before anything is recorded, because the intakes work out their weights with this rate
    // and the tare of the bag.
    storedSettings.merge(context, {
      settings: {
        deductionRatePerPoint: 1,
        parchmentOutturnPct: 80,
        bagTareStandards: [
          { name: 'Sisal', tarePct: 0.5 },
          { name: 'Nylon', tarePct: 0.2 },
        ],
        stageValuationRates: { cherry: 1200, parchment: 6000, clean: 9000, roasted: 18_000, ground: 22_000 },
      },
    });
    const stamp = { locationId: MILL.id, locationName: MILL.name, locationKind: MILL.kind };
    const onDay = workingDays();
    // The stamp is spread last, so the mill wins over any location in the details. It is the
    // location that admit in coffee-rights tests.
    const record: RecordOn = (daysAgo, step, details) =>
      onDay(daysAgo, () => recordAction(context, `coffee-${step}`, { ...details, ...stamp }).details);
    // In order of need and not of date: buy ends seven days ago and mill begins again at nine, but
    // a batch has to exist before it is milled. signOff goes over records already made, so it
    // comes last.
    buy(record);
    mill(record);
    moveAndSell(context, record);
    signOff(context);
  },
});
