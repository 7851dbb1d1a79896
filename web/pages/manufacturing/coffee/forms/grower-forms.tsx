/*
 * Defines the forms about growers: contracts, advances, field visits and the settlement of coffee
 * on consignment. Contracts and consigned batches are read from the records and shared by the
 * fields and the notes below them. Choosing a farmer or a contract checks one against the other,
 * and the notes work out the contract value or the payout while the form is filled in. Registering
 * a farmer is the exception: it opens a dialog of its own.
 */
import { today } from '#contract/calendar-day.ts';
import { dayOfRecord, detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { batchOf, DELIVERY_TYPES } from '#contract/manufacturing/coffee/chain.ts';
import {
  ACCOUNT_TYPES,
  ADVANCE,
  advancesOwed,
  contractFigures,
  farmerOf,
  payoutPool,
  SETTLEMENT,
  sharePool,
  unitsAmount,
} from '#contract/manufacturing/coffee/growers.ts';
import { isConsigned } from '#contract/manufacturing/coffee/weight-chain.ts';
import { isSameName } from '#contract/name-key.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { Facts } from '#ui/display/facts.tsx';
import { dateField, NOTES, paymentField, textOptions } from '../../forms/common-fields.ts';
import type { FormField, FormTable, Typed } from '../../forms/plain-form.ts';
import { lessAdvances } from '../frame/advances-due.ts';
import { kgText, ofType } from '../frame/figures.ts';
import { recoveryBases } from '../frame/terms.ts';
import { coffeeForm, Hint } from './coffee-form.tsx';
import { openFarmerDialog } from './farmer-dialog.tsx';
import {
  amount,
  choice,
  cropField,
  farmerField,
  knownFarmers,
  namedOptions,
  referenceField,
  REQUIRED,
  weight,
} from './fields.ts';

/**
 * Takes the details of a record as well as a form being typed, as both use the same key.
 */
const contractRef = (details: Details) => detailText(details, 'Contract ref');

/**
 * `farmers` answers whose contract a number is, for the check in `otherParty`; `options` fills the
 * contract field.
 */
const contracts = readFrom(['coffee-farm-contract'], (records) => ({
  farmers: new Map(records.map(({ details }) => [contractRef(details), farmerOf(details)])),
  options: namedOptions(records, contractRef, (details) =>
    dotted(farmerOf(details), detailText(details, 'Plot'), detailText(details, 'Season')),
  ),
}));

/** Whose contract was chosen, where it is not this farmer's. */
function otherParty(typed: Typed, farmer = typed.Farmer ?? ''): string | undefined {
  // No contract, or a number that is not on record, gives no party and so no mismatch.
  const party = contracts.data?.farmers.get(contractRef(typed));
  // A blank farmer is no mismatch either, so a contract can be chosen first. Names are compared
  // with `isSameName`, the same test that the farmer field uses.
  return party && farmer.trim() && !isSameName(party, farmer) ? party : undefined;
}

/**
 * Covers the order that `contractingFarmer` cannot: a contract chosen after the farmer.
 */
function contractHint(typed: Typed): string | undefined {
  const party = otherParty(typed);
  return party && lang(`This is the contract of ${party}.`, `Huu ni mkataba wa ${party}.`);
}

const contractField = (typed: Typed): FormField => ({
  hint: contractHint(typed),
  key: 'Contract ref',
  en: 'Contract',
  sw: 'Mkataba',
  kind: 'suggest',
  options: contracts.data?.options ?? [],
  placeholder: lang('Search a contract, or leave blank', 'Tafuta mkataba, au acha wazi'),
});

/** Another farmer lets go of the former one's contract. */
const contractingFarmer = (typed: Typed) =>
  farmerField(typed, {
    ...REQUIRED,
    // The new name is passed on its own, because `typed` still holds the former farmer. A contract
    // that belongs to the new one gives `{}` and stays as chosen.
    onPick: (farmer): Typed => (otherParty(typed, farmer) ? { 'Contract ref': '' } : {}),
  });

function ContractNote({ typed }: { typed: Typed }) {
  const { kg, value } = contractFigures(typed);
  // The multiplication is shown only when no yield was entered directly. With 3 acres at 500 kg
  // each it reads " (3 × 500)"; with an expected yield typed in, the figure stands alone.
  const working =
    detailNumber(typed, 'Expected yield (kg)') > 0
      ? ''
      : ` (${typed['Area (acres)']} × ${typed['Expected yield per acre (kg)']})`;
  // Each piece waits for its own figure, so the yield can show before a price is agreed, and with
  // neither the hint is not drawn.
  return (
    <Hint
      id="coffeeContractHint"
      pieces={[
        kg > 0 && lang('Expected ', 'Inatarajiwa ') + kgText(kg) + working,
        value > 0 && lang('Contract value ', 'Thamani ya mkataba ') + moneyText(value),
      ]}
    />
  );
}

/**
 * Serves both the quantity and the unit cost, so whichever is entered last completes the amount.
 * While the product is not above zero it returns `{}`, which leaves an amount typed by hand alone.
 */
function amountFromUnits(typed: Typed): Typed {
  const product = unitsAmount(typed);
  return product > 0 ? { 'Amount (TZS)': String(product) } : {};
}

/** Batches with coffee on consignment. A second payment may follow the first, so those already paid come last. */
const consigned = readFrom(ACCOUNT_TYPES, (records) => {
  const settlements = ofType(records, SETTLEMENT);
  // Only deliveries on consignment are kept, so a batch that was bought outright is not offered
  // for settlement.
  const deliveries = ofType(records, ...DELIVERY_TYPES).filter(({ details }) => isConsigned(details));
  const paid = new Set(settlements.map(({ details }) => batchOf(details)));
  const isPaid = ({ value }: { value: string }) => paid.has(value);
  const batches = namedOptions(deliveries, batchOf);
  // Both halves keep their order. If batches A, B and C are listed and A has been paid, the choice
  // reads B, C, A.
  const options = [...batches.filter((batch) => !isPaid(batch)), ...batches.filter(isPaid)];
  // `owed` is worked out from all the records read here, not just from the consigned deliveries.
  return { deliveries, settlements, options, owed: advancesOwed(records) };
});

function SettlementNote({ typed }: { typed: Typed }) {
  // Until the revenue exceeds what is taken from it there is nothing to share, and no table is
  // drawn.
  if (payoutPool(typed) <= 0) return null;
  // For this settlement only. Earlier ones are worded with the currency of their own record, which
  // may differ.
  const money = (value: number) => moneyText(value, typed.Currency);
  const shares = sharePool(typed, consigned.data?.deliveries ?? []);
  // Earlier payments for the same batch are listed with their own pools. They are there to be seen
  // and are not subtracted from the pool of this one.
  const earlier = (consigned.data?.settlements ?? []).filter(({ details }) => batchOf(details) === batchOf(typed));
  // Each grower's share is followed by what `lessAdvances` makes of it, then come the pool and the
  // earlier payments.
  return (
    <Facts
      layout="rows"
      facts={[
        ...shares.flatMap(({ farmer, kg, payout }) => [
          { label: dotted(farmer, kgText(kg)), value: money(payout) },
          lessAdvances(consigned.data?.owed, farmer, payout, typed),
        ]),
        { label: lang('Payout Pool', 'Kiasi cha Malipo'), value: money(payoutPool(typed)), strong: true },
        ...earlier.map((settlement) => ({
          label: dotted(lang('Already paid', 'Imeshalipwa'), formatCalendarDate(dayOfRecord(settlement))),
          value: moneyText(payoutPool(settlement.details), detailText(settlement.details, 'Currency')),
        })),
      ]}
    />
  );
}

/**
 * Each `coffeeForm` names the lists that its fields and note read, so the form does not open on
 * empty suggestions. A field or note that starts to use another list needs that list added here.
 */
export const GROWER_FORMS: FormTable = {
  'coffee-farmer': () => void openFarmerDialog(),
  ...coffeeForm('coffee-farm-contract', [knownFarmers], {
    // The season starts as the current year, the first four characters of today's date. The yield
    // can be typed directly or left to the area and the yield per acre; its placeholder says so.
    fields: (typed) => [
      farmerField(typed),
      referenceField('Contract ref', 'Contract number', 'Namba ya mkataba'),
      { key: 'Plot', sw: 'Shamba' },
      { key: 'Season', sw: 'Msimu', initial: today().slice(0, 4) },
      cropField(),
      { key: 'Area (acres)', sw: 'Ukubwa (ekari)', kind: 'number' },
      weight('Expected yield per acre (kg)', 'Mavuno kwa ekari (kg)'),
      weight('Expected yield (kg)', 'Mavuno yanayotarajiwa (kg)', {
        placeholder: lang('From the area', 'Kutokana na ukubwa'),
      }),
      amount('Agreed price per kg (TZS)', 'Bei iliyokubaliwa kwa kilo'),
      NOTES,
    ],
    Note: ContractNote,
  }),
  ...coffeeForm(ADVANCE, [knownFarmers, contracts], {
    hasCurrency: true,
    // Quantity and unit cost are optional helpers that fill the amount. The amount itself is
    // required and does not go through `amount`, so it does not depend on whether the role sees
    // prices.
    fields: (typed) => [
      contractingFarmer(typed),
      contractField(typed),
      {
        key: 'Given as',
        sw: 'Kilichotolewa',
        kind: 'suggest',
        options: textOptions([
          lang('Cash', 'Taslimu'),
          lang('Fertiliser', 'Mbolea'),
          lang('Seedlings', 'Miche'),
          lang('Pesticide', 'Dawa ya wadudu'),
          lang('Tools', 'Zana'),
        ]),
      },
      choice('Recovery basis', 'Namna ya kurejesha', recoveryBases.options()),
      { key: 'Quantity', sw: 'Idadi', kind: 'number', fills: amountFromUnits },
      amount('Unit cost (TZS)', 'Gharama ya kimoja', { fills: amountFromUnits }),
      { key: 'Amount (TZS)', en: 'Amount', sw: 'Kiasi', kind: 'money', required: true },
      dateField(),
      paymentField(),
      NOTES,
    ],
  }),
  ...coffeeForm('coffee-field-visit', [knownFarmers, contracts], {
    // The contract is optional, but a visit must have findings. Farmer and contract are checked
    // against each other as for an advance.
    fields: (typed) => [
      contractingFarmer(typed),
      contractField(typed),
      dateField(),
      { key: 'Officer', sw: 'Afisa' },
      { key: 'Findings', sw: 'Yaliyoonekana', kind: 'long', required: true },
      { key: 'Advice', sw: 'Ushauri', kind: 'long' },
    ],
  }),
  ...coffeeForm(SETTLEMENT, [consigned], {
    renews: [consigned],
    subtitle: () =>
      lang(
        'Revenue less costs and margin is shared by accepted weight. Advances still owed are taken off.',
        'Mapato baada ya gharama na faida hugawanywa kwa uzito uliopokelewa. Mikopo iliyobaki hukatwa.',
      ),
    hasCurrency: true,
    // A plain select, not a suggestion field, because only a batch with consigned coffee can be
    // settled. Revenue is required, while costs and margin may be left blank.
    fields: () => [
      { key: 'Batch', sw: 'Kundi', kind: 'select', options: consigned.data?.options ?? [], required: true },
      amount('Sale revenue (TZS)', 'Mapato ya mauzo', REQUIRED),
      amount('Buyer costs (TZS)', 'Gharama za mnunuzi'),
      amount('Buyer margin (TZS)', 'Faida ya mnunuzi'),
      dateField(),
      paymentField(),
      NOTES,
    ],
    Note: SettlementNote,
  }),
};
