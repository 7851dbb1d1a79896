/*
 * Registers the rules for coffee records: `check` refuses bad details, `complete` returns the
 * values worked out from them, and `apply` and `reverse` compare the record with the others or
 * carry a change over to them. One type can be registered several times, first in the loop over
 * COFFEE_TYPES and again further down, so look for every registration before changing how a type
 * behaves. Rules that depend on other records read the live ones. The `apply` rules count on the
 * new record being among them already, as the sums and the search for duplicates show.
 */
import { detailNumber, type Details, detailText, entriesOf, plainNumber } from '#contract/manufacturing/action.ts';
import {
  batchOf,
  CERTIFIABLE_TYPES,
  COFFEE_TYPES,
  DELIVERY_TYPES,
  TAB_FLOWS,
} from '#contract/manufacturing/coffee/chain.ts';
import { contractFigures, farmerNameTaken } from '#contract/manufacturing/coffee/growers.ts';
import {
  CONVERSIONS,
  correctedChain,
  kgPerBag,
  settlementTypeOf,
  shortageKg,
  twoPlaces,
  weightChain,
} from '#contract/manufacturing/coffee/weight-chain.ts';
import { detailNames } from '#contract/manufacturing/detail-names.ts';
import { isWorkedOut } from '#contract/manufacturing/worked-out.ts';
import { MAX_AMOUNT, sumBy } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { currencyOf } from '../action-books.ts';
import { type ActionRecord, actions, liveActions } from '../action-records.ts';
import { defineActionRules, requirePositive, requireText } from '../action-rules.ts';
import { coffeeSettings } from './coffee-rights.ts';

/** The texts that a record must hold, and the numbers that must be above 0. */
const REQUIRED: Record<string, [texts: string[], numbers?: string[]]> = {
  'coffee-farmer': [['Farmer name']],
  'coffee-farm-contract': [['Farmer']],
  'coffee-field-visit': [['Farmer']],
  'coffee-farmer-advance': [['Farmer'], ['Amount (TZS)']],
  'coffee-consignment-settlement': [['Batch'], ['Sale revenue (TZS)']],
  'coffee-cherry-intake': [[], ['Cherry kg']],
  'coffee-parchment-intake': [[], ['Parchment kg']],
  'coffee-external-purchase': [['Vendor'], ['Kg']],
  'coffee-drying': [['Batch'], ['Moisture %']],
  'coffee-warehouse-intake': [[], ['Parchment kg']],
  'coffee-grading': [['Grade'], ['Grade kg']],
  'coffee-cupping': [['Batch'], ['Score']],
  'coffee-retention': [['Batch', 'Result']],
  'coffee-bagging': [['Batch'], ['Bag count']],
  'coffee-custody-handoff': [['Batch', 'Handed to'], ['Bag count']],
  'coffee-transit-hold': [['Batch'], ['Kg']],
  'coffee-sale': [['Buyer'], ['Kg sold']],
  'coffee-driver': [['Driver name']],
  'coffee-permit': [['Permit ref']],
  'coffee-weighbridge': [['Driver'], ['Actual kg']],
  'coffee-driver-liability': [['Driver'], ['Settled kg']],
  'coffee-release-order': [['Buyer'], ['Ordered kg']],
  'coffee-release-fulfil': [['Release ref'], ['Released kg']],
  'coffee-movement-request': [['Stage', 'From location ID', 'To location ID', 'Reason'], ['Kg']],
};

/**
 * Figures are found by their label, so a new field is range-checked only if its name fits: “Kg
 * sold”, “Moisture %” and “Bag count” do, “Exchange rate” does not.
 */
const FIGURE_KEY = /\bkg\b|%|\(TZS\)|\(acres\)|count$|^Score$|^Quantity$/i;

/** What the server works out may be below 0, and a correction brings it along. */
function checkFigures(type: string, details: Details): void {
  for (const [key, value] of Object.entries(details)) {
    if (!FIGURE_KEY.test(key) || isWorkedOut(type, key) || value === '' || value === null) continue;
    // Both ends are allowed: a moisture of 0 or 100 passes and 100.5 is refused.
    const most = key.includes('%') || key === 'Score' ? 100 : MAX_AMOUNT;
    // Text that yields no number becomes -1 and so fails the same range test as a negative figure.
    const number = plainNumber(value) ?? -1;
    if (number >= 0 && number <= most) continue;
    const [name, jina] = detailNames(key);
    refuse(400, 'invalid_number', [`${name} is not a valid number.`, `${jina} si namba sahihi.`], { field: key });
  }
}

for (const type of COFFEE_TYPES) {
  // A type without an entry in REQUIRED gets two empty lists, which leaves it with the check of
  // its figures alone.
  const [texts = [], numbers = []] = REQUIRED[type] ?? [];
  defineActionRules(type, {
    check(details) {
      for (const key of texts) requireText(details, key);
      for (const key of numbers) requirePositive(details, key);
      checkFigures(type, details);
    },
    // The rate is stored as it is booked, so that nothing later restates a shilling amount.
    complete: (_context, details) =>
      'Exchange rate' in details || 'Currency' in details ? { 'Exchange rate': currencyOf(details).exchangeRate } : {},
  });
}

for (const [type, [input, output]] of Object.entries(CONVERSIONS)) {
  defineActionRules(type, {
    check(details) {
      // Both weights must be given and above 0 before they are compared. Equal weights pass: 100
      // kg in may give 100 kg out, but not 100.5.
      const gained = requirePositive(details, output) > requirePositive(details, input);
      // Parchment that is laid out to dry can take up moisture; nothing else gains weight.
      if (!gained || type === 'coffee-redry') return;
      const [[made, kilichotoka], [used, kilichoingia]] = [detailNames(output), detailNames(input)];
      refuse(400, 'output_above_input', [
        `${made} cannot be more than ${used}.`,
        `Kilicho kwenye “${kilichotoka}” hakiwezi kuzidi “${kilichoingia}”.`,
      ]);
    },
  });
}

// A corrected report is signed off afresh.
defineActionRules(CERTIFIABLE_TYPES, { complete: () => ({ certificationStatus: 'pending', certifiedAt: undefined }) });

/**
 * Hands on the stored details themselves and not copies, because carryNameOver tells a record from
 * its namesakes by object identity.
 */
const recordsOf = (context: MemberContext, ...types: string[]) =>
  liveActions(context, ...types).map(({ details }) => details);

/**
 * Compares the fields as text, so one that is missing on both sides counts as kept.
 */
const keeps = (before: ActionRecord, details: Details, keys: string[]) =>
  keys.every((key) => detailText(before.details, key) === detailText(details, key));

/** Passes over a number that somebody has already typed by hand. */
function numberRecords(types: string[], key: string, prefix: string): void {
  defineActionRules(types, {
    complete(context, details) {
      // A number that is already there stays, and the counter is not moved for it.
      if (detailText(details, key)) return {};
      // Numbers are gathered over all the given types, so types that share a series can't repeat
      // each other's numbers. The loop below draws again for as long as the counter meets one that
      // was typed by hand.
      const taken = new Set(recordsOf(context, ...types).map((other) => detailText(other, key)));
      let number = nextNumber(context, prefix);
      while (taken.has(number)) number = nextNumber(context, prefix);
      return { [key]: number };
    },
  });
}

numberRecords(TAB_FLOWS['coffee-intake'], 'Batch', 'CB-');
numberRecords(['coffee-farm-contract'], 'Contract ref', 'CF-');
// An order's reference also ties it to its sales and shipments. Typed ones are not compared here;
// checkReleases refuses a duplicate.
numberRecords(['coffee-release-order'], 'Release ref', 'RO-');

defineActionRules(DELIVERY_TYPES, {
  check(details) {
    const type = settlementTypeOf(details);
    if (!['outright', 'consignment', 'own-harvest'].includes(type))
      refuse(400, 'invalid_settlement_type', ['The settlement type is not known.', 'Aina ya malipo haijulikani.']);
    // Only an own harvest may leave the farmer out.
    if (type !== 'own-harvest') requireText(details, 'Farmer');
  },
  complete(context, details, before) {
    const settings = coffeeSettings(context);
    // A correction hands over the earlier details as well, since the settings may have changed
    // after the delivery was first weighed.
    const chain = before ? correctedChain(settings, before.details, details) : weightChain(settings, details);
    return {
      'Deduction %': chain.deductionPct,
      'Gross kg': chain.gross,
      'Tare %': chain.tarePct,
      'Tare kg': chain.tare,
      'Net kg': chain.net,
    };
  },
});

defineActionRules('coffee-farmer', {
  complete(context, details, before) {
    const name = detailText(details, 'Farmer name');
    const isNamed = (grower: Details) => isSameName(detailText(grower, 'Farmer name'), name);
    // A correction that leaves the name the same skips the search, which could otherwise find the
    // farmer's own earlier record and refuse it.
    const isKept = before && isNamed(before.details);
    if (!isKept && recordsOf(context, 'coffee-farmer').some(isNamed)) {
      refuse(409, 'farmer_name_taken', farmerNameTaken(name));
    }
    return {};
  },
});

/** Of a settlement, the growers that it paid, and the documents that paid them. */
function renamedPayouts({ details, documentIds = {} }: ActionRecord, rename: (name: string) => string) {
  const shares = entriesOf(details['_settlementBreakdown']);
  if (shares.length === 0) return {};
  // Only parts that begin with “payout:” hold a name: “payout:A” becomes “payout:B”, and other
  // parts keep their key. Shares and documents must be renamed together, or a share would no
  // longer lead to its document.
  const partOf = (part: string) => part.replace(/^(payout:)(.*)$/s, (_part, kind, farmer) => kind + rename(farmer));
  return {
    details: {
      ...details,
      _settlementBreakdown: shares.map((share) => ({ ...share, farmer: rename(detailText(share, 'farmer')) })),
    },
    documentIds: Object.fromEntries(Object.entries(documentIds).map(([part, id]) => [partOf(part), id])),
  };
}

/** Records name their grower and their driver, so what these owe goes along with a corrected name. */
function carryNameOver(register: string, nameDetail: string, key: string): void {
  defineActionRules(register, {
    apply(context, { details, createdAt }, before) {
      // A new record has no earlier name and ends at the check below. That check compares exactly,
      // so a mere change of spelling is still carried over.
      const [earlier, name] = [before?.details ?? {}, details].map((one) => detailText(one, nameDetail));
      const isEarlier = (text: string) => isSameName(text, earlier ?? '');
      if (!earlier || !name || earlier === name) return;
      // A namesake keeps the records, since nobody can tell whose they are.
      if (recordsOf(context, register).some((other) => other !== details && isEarlier(detailText(other, nameDetail))))
        return;
      const rename = (text: string) => (isEarlier(text) ? name : text);
      const records = liveActions(context, ...COFFEE_TYPES);
      // Where both names had records before, they are two people, and only what was entered since goes along.
      const isKnown = records.some((record) => isSameName(detailText(record.details, key), name));
      // Without the second condition a respelling would count as two people, because the old
      // records already match the new name. Where there are two, only records created later than
      // this register entry are renamed.
      const areTwo = isKnown && !isSameName(earlier, name);
      for (const record of areTwo ? records.filter((other) => other.createdAt > createdAt) : records) {
        const named = detailText(record.details, key);
        // The record's own field comes first. A settlement can name its growers in the breakdown
        // alone, so records with documents get a second look, for farmers only.
        if (named && rename(named) !== named)
          actions.update(context, record.actionId, { details: { ...record.details, [key]: name } });
        else if (key === 'Farmer' && record.documentIds)
          actions.update(context, record.actionId, renamedPayouts(record, rename));
      }
    },
  });
}

carryNameOver('coffee-farmer', 'Farmer name', 'Farmer');
// The liability check matches drivers by their exact text, so shortages and settlements must both
// follow the corrected name.
carryNameOver('coffee-driver', 'Driver name', 'Driver');

defineActionRules('coffee-farm-contract', {
  complete(_context, details, before) {
    // A yield that was worked out comes back in a correction looking like a typed one. If the flag
    // is set and the figure is unchanged, 0 is passed on in its place, so that contractFigures
    // works it out again from the corrected details. Once somebody types 500 over it, the flag
    // turns false and later corrections keep the 500.
    const isReworked = before && details['_yieldFromArea'] === true && keeps(before, details, ['Expected yield (kg)']);
    const typedKg = isReworked ? 0 : detailNumber(details, 'Expected yield (kg)');
    const { kg, value } = contractFigures({ ...details, 'Expected yield (kg)': typedKg });
    return { 'Expected yield (kg)': kg, 'Contract value (TZS)': value, _yieldFromArea: typedKg === 0 };
  },
});

// The loss falls below 0 when the parchment took up moisture: 100 kg in and 102 kg out give -2.
defineActionRules('coffee-redry', {
  complete: (_context, details) => ({
    'Weight loss kg': twoPlaces(detailNumber(details, 'Parchment kg in') - detailNumber(details, 'Parchment kg out')),
  }),
});

defineActionRules('coffee-bagging', {
  complete(context, details, before) {
    // The standard may have changed since, and the bags may have been weighed: another correction keeps their weight.
    const isCounted =
      !before || (keeps(before, details, ['Net kg']) && !keeps(before, details, ['Bag standard', 'Bag count']));
    const standard = coffeeSettings(context).bagStandards?.find(({ name }) => name === details['Bag standard']);
    // With a standard of 60 kg, 10 new bags weigh 600 kg, whatever net weight was entered.
    // Correcting the count to 12 while the weight still reads 600 gives 720. Correcting the weight
    // to 598 keeps 598, and so does any later correction that leaves standard and count alone.
    // Without a matching standard the weight must be given.
    const kg =
      standard && isCounted
        ? twoPlaces(standard.netKg * detailNumber(details, 'Bag count'))
        : requirePositive(details, 'Net kg');
    return { 'Net kg': kg };
  },
});

defineActionRules('coffee-custody-handoff', {
  complete(context, details, before) {
    // A correction weighs the bags that were handed over, not those that were filled since.
    const bagging = liveActions(context, 'coffee-bagging').findLast(
      (bagged) => batchOf(bagged.details) === batchOf(details) && (!before || bagged.createdAt <= before.createdAt),
    )?.details;
    // At 60 kg a bag, 5 bags make 300 kg. Grade and stage come from the same bagging, so the stock
    // step looks for the coffee that was really bagged.
    return {
      'Net kg': twoPlaces(kgPerBag(bagging) * detailNumber(details, 'Bag count')),
      ...(bagging && { Grade: detailText(bagging, 'Grade'), Stage: detailText(bagging, 'Stage') }),
    };
  },
});

defineActionRules('coffee-driver-liability', {
  apply(context, { details }) {
    const own = (type: string) => recordsOf(context, type).filter(({ Driver }) => Driver === details.Driver);
    const settled = sumBy(own('coffee-driver-liability'), (liability) => detailNumber(liability, 'Settled kg'));
    // The settled sum includes the record being applied. Shortages of 40 and 20.5 kg allow
    // settlements of 60.5 kg in total, and 61 is refused. Rounding keeps a stray binary fraction
    // from refusing an exact settlement.
    if (twoPlaces(settled - sumBy(own('coffee-weighbridge'), shortageKg)) > 0) {
      refuse(409, 'above_liability', ['That is more than this driver owes.', 'Ni zaidi ya anachodaiwa dereva huyu.']);
    }
  },
});

/** Every order has its own reference, and every shipment its order. */
function checkReleases(context: MemberContext): void {
  const references = recordsOf(context, 'coffee-release-order').map((order) => detailText(order, 'Release ref'));
  const known = new Set(references);
  // A set drops repeats, so three orders with two different references give 2 against 3.
  if (known.size < references.length)
    refuse(409, 'release_ref_taken', [
      'Another release order has this reference.',
      'Oda nyingine ya kutoa ina namba hii ya kumbukumbu.',
    ]);
  if (recordsOf(context, 'coffee-release-fulfil').some((shipment) => !known.has(detailText(shipment, 'Release ref')))) {
    refuse(409, 'release_not_found', [
      'A shipment must belong to a release order.',
      'Usafirishaji lazima uwe wa oda ya kutoa.',
    ]);
  }
}

// Cancelling needs the check too: an order that is withdrawn or given another reference would
// leave its shipments without one.
defineActionRules(TAB_FLOWS['coffee-releases'], { apply: checkReleases, reverse: checkReleases });

/** A sale and its shipments leave the stock once because both name the order, so a sale's order keeps its name. */
function checkSalesOf(context: MemberContext, order: ActionRecord): void {
  const reference = detailText(order.details, 'Release ref');
  const isNamedBy = (type: string) =>
    recordsOf(context, type).some((other) => detailText(other, 'Release ref') === reference);
  // By now the order is cancelled or holds its corrected details. If it kept its reference, it is
  // found here itself and the sale is no obstacle.
  if (isNamedBy('coffee-sale') && !isNamedBy('coffee-release-order')) {
    refuse(409, 'release_has_sale', [
      'A sale belongs to this release order. Correct or cancel the sale first.',
      'Kuna mauzo ya oda hii ya kutoa. Rekebisha au ghairi mauzo hayo kwanza.',
    ]);
  }
}

// A new order has no earlier reference that a sale could lose, so only corrections and
// cancellations are checked.
defineActionRules('coffee-release-order', {
  apply: (context, _order, before) => before && checkSalesOf(context, before),
  reverse: checkSalesOf,
});
