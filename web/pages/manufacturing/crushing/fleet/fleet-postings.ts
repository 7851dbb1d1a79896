/*
 * Passes saved cost and fuel entries on to the fleet, and a tank purchase on to Accounting as
 * well. `mirrorCost` writes a vehicle's cost as a maintenance record, while `postFuelEntry` finds
 * the tank by name and then fills it or draws from it. A vehicle, machine or tank is looked up
 * before anything is posted, since the posting needs its id. An undefined answer means that there
 * is nothing to tell the user.
 */
import { today } from '#contract/calendar-day.ts';
import { TANK_SIGNATURE_START } from '#contract/fleet/fleet-rules.ts';
import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { isFuelPurchase } from '#contract/manufacturing/crushing/chain.ts';
import { lang } from '#core/language.ts';
import { handOn } from '#core/requests/hand-on.ts';
import { type Failure, isPassing } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { ensureEquipment, ensureVehicle, fleetTanks, fleetTrips, tankName } from './fleet-register.ts';

/** Each of these follows a saved record, and answers what to say if it did not get through. */
type Shortfall = string | undefined;

/**
 * The cost form stores the choice under this key and `mirrorCost` reads it back, so both have to
 * use the same constant.
 */
export const FLEET_COST_KIND = 'Fleet cost kind';

const notInFleet = () =>
  lang('The record is saved, but the fleet did not get it.', 'Rekodi imehifadhiwa, lakini haikufika kwenye Tarvolt.');

const notInAccounting = () =>
  lang('The purchase was saved, but it did not reach Accounting.', 'Ununuzi umehifadhiwa, lakini haukufika Uhasibu.');

/** Whoever enters it again without a look may count it twice. */
function shortfallOf(failure: Failure, refused: string, place = 'Tarvolt'): string {
  // After a passing failure the posting may or may not have arrived, so the text sends the user to
  // look; any other failure gives the caller's `refused` text.
  return isPassing(failure)
    ? lang(
        `The record is saved, but it is not confirmed in ${place}. Look there first.`,
        `Rekodi imehifadhiwa, lakini haijathibitishwa kwenye ${place}. Angalia huko kwanza.`,
      )
    : refused;
}

const dayOf = (details: Details) => detailText(details, 'Date') || today();

async function tripText(number: string): Promise<string> {
  const trips = await fleetTrips();
  // Numbers are compared as text, so a trip number held as 12 matches a typed "12". A trip list
  // that could not be read also gives "(not found)", and the typed number is kept either way.
  const isKnown = trips.ok && trips.data.some(({ tripNumber }) => String(tripNumber) === number);
  return `trip ${number}${isKnown ? '' : ' (not found)'}`;
}

/** The fleet takes a vehicle's costs only as maintenance records. */
export async function mirrorCost(details: Details): Promise<Shortfall> {
  const vehicle = await ensureVehicle(detailText(details, 'Vehicle'));
  // There is no vehicle when the plate is blank, when the fleet does not answer, or when a new
  // plate could not be added.
  if (!vehicle) return notInFleet();
  const isOfTrip = detailText(details, FLEET_COST_KIND) === 'trip_expense';
  const number = isOfTrip && detailText(details, 'Trip number');
  // Empty parts are dropped when these are joined: a cost type "Tyres", no note and trip 12 give
  // "Tyres — trip 12". For a repair `number` is false and drops out too.
  const issue = [detailText(details, 'Cost type'), detailText(details, 'Note'), number && (await tripText(number))];
  const sent = await handOn((headers) =>
    companyData.call('POST /tarvolt360/maintenance-records', {
      headers,
      body: {
        vehicleId: vehicle.vehicleId,
        issue: issue.filter(Boolean).join(' — '),
        maintenanceType: isOfTrip ? 'trip_expense' : 'corrective',
        status: 'completed',
        costAmount: detailNumber(details, 'Amount (TZS)'),
        maintenanceDate: dayOf(details),
      },
    }),
  );
  return sent.ok ? undefined : shortfallOf(sent, notInFleet());
}

/** The expense stands whether or not its link reaches the fleet. */
async function postFuelPurchaseExpense(tankTxnId: string, details: Details): Promise<Shortfall> {
  const amount = detailNumber(details, 'Amount (TZS)');
  const title = lang('Fuel tank purchase', 'Ununuzi wa tanki la mafuta');
  const description = lang('Diesel / fuel purchase into reservoir', 'Ununuzi wa mafuta kwenye hifadhi');
  // The start of `notes` is what `isCountedElsewhere` in the process costs looks for: without it
  // this purchase would count as an expense on top of the litres issued. One line of quantity 1
  // without tax makes the total equal to `paidAmount`.
  const posted = await handOn((headers) =>
    companyData.call('POST /accounting/invoices', {
      headers,
      body: {
        customerName: detailText(details, 'Supplier / note') || lang('Fuel supplier', 'Muuzaji wa mafuta'),
        documentType: 'expense',
        notes: `[TV-TANK-${tankTxnId}] ${title} — ${detailNumber(details, 'Litres')} L`,
        issueDate: dayOf(details),
        currencyCode: 'TZS',
        status: 'paid',
        paidAmount: amount,
        lines: [{ description, quantity: 1, unitPrice: amount, taxRate: 0, category: 'fuel' }],
        source_module: 'tarvolt360',
        origin_signature: TANK_SIGNATURE_START + tankTxnId,
      },
    }),
  );
  const accountingInvoiceId = posted.ok && posted.data.invoiceId;
  // An answer without an invoice id counts as not having reached Accounting, though the call
  // itself went through.
  if (!accountingInvoiceId)
    return posted.ok ? notInAccounting() : shortfallOf(posted, notInAccounting(), lang('Accounting', 'Uhasibu'));
  await companyData.call('POST /tarvolt360/fuel-tanks/purchase', {
    body: { tankTxnId, accountingInvoiceId, linkOnly: true },
  });
  return undefined;
}

async function fillTank(tankId: string, details: Details): Promise<Shortfall> {
  const amountTzs = detailNumber(details, 'Amount (TZS)');
  const vendorName = detailText(details, 'Supplier / note') || undefined;
  const bought = await handOn((headers) =>
    companyData.call('POST /tarvolt360/fuel-tanks/purchase', {
      headers,
      body: { tankId, litres: detailNumber(details, 'Litres'), amountTzs, vendorName, txnDate: dayOf(details) },
    }),
  );
  // Accounting comes after the tank, so a refusal here means that neither has the purchase.
  if (!bought.ok) {
    const refused = lang(
      'The purchase was saved, but it reached neither the tank nor Accounting.',
      'Ununuzi umehifadhiwa, lakini haukufika kwenye tanki wala Uhasibu.',
    );
    return shortfallOf(bought, refused);
  }
  const { tankTxnId, accountingInvoiceId } = bought.data;
  // An invoice id in the reply means that the expense exists already, and a second one would count
  // the purchase twice. An amount of 0 fills the tank and leaves nothing to post.
  if (accountingInvoiceId || amountTzs <= 0) return undefined;
  // The expense carries the tank entry's id in its notes and signature, so without that id none is
  // posted.
  return tankTxnId ? postFuelPurchaseExpense(tankTxnId, details) : notInAccounting();
}

async function drawFromTank(tankId: string, details: Details): Promise<Shortfall> {
  // Adds the machine when its plate is new, and updates a known one only if it is not yet marked
  // as using fuel.
  const machine = await ensureEquipment(detailText(details, 'Equipment'), { usesFuel: true });
  if (!machine) return notInFleet();
  const issued = await handOn((headers) =>
    companyData.call('POST /tarvolt360/fuel-tanks/issue', {
      headers,
      body: {
        tankId,
        vehicleId: machine.vehicleId,
        litres: detailNumber(details, 'Litres'),
        driverName: detailText(details, 'Operator') || undefined,
        txnDate: dayOf(details),
      },
    }),
  );
  return issued.ok ? undefined : shortfallOf(issued, notInFleet());
}

/**
 * Searches the tanks already held, by the name `tankName` gives them, which has the number added
 * where two tanks share a name.
 */
export const tankNamed = (name: string) => fleetTanks.data?.find((tank) => tankName(tank) === name);

export async function postFuelEntry(details: Details): Promise<Shortfall> {
  const name = detailText(details, 'Fuel tank');
  // An entry that names no tank concerns the plant alone, so nothing is posted and nothing is
  // reported.
  if (!name) return undefined;
  // `tankNamed` fetches nothing, so the list has to be loaded first. It holds active tanks only: a
  // tank taken out of use since it was picked ends as a shortfall.
  await fleetTanks.load();
  const tank = tankNamed(name);
  if (!tank) return notInFleet();
  return isFuelPurchase(details) ? fillTank(tank.tankId, details) : drawFromTank(tank.tankId, details);
}
