/*
 * Defines the three forms that carry a stock movement along: the request, the weighing out and the
 * weighing in. The request stands by itself, while the two weighings come from one builder and
 * continue a movement picked from the register. Each form has a note that recalculates from what
 * is typed, a check that returns a message or false, and a save that passes through saveRecord.
 * After a successful weighing the fleet, if there is one, is told to open or close the trip.
 */
import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { USUAL_TOLERANCE_PCT } from '#contract/manufacturing/coffee/movement.ts';
import { rateOf } from '#contract/manufacturing/coffee/settings.ts';
import { stageNamed } from '#contract/manufacturing/coffee/stock.ts';
import { legNetKg, twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { percentOf } from '#contract/numbers.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import type { FormField, FormTable, Typed } from '../../forms/plain-form.ts';
import { currentLocation } from '../../locations/locations.ts';
import { fleetSlot } from '../../shared-mode/fleet-slot.ts';
import { coffeeForm, Hint, saveRecord } from '../forms/coffee-form.tsx';
import { driverFields, driverLists } from '../forms/driver-fields.ts';
import {
  batchField,
  count,
  cropField,
  GREEN,
  gradeField,
  knownBatches,
  siteName,
  siteOptions,
  stageField,
  weight,
} from '../forms/fields.ts';
import { kgText, plusSign } from '../frame/figures.ts';
import { seesPrices, settings } from '../frame/works.ts';
import { goodsText, movements, register, routeText, signedKg } from './movement-data.ts';

function ValueNote({ typed }: { typed: Typed }) {
  // The rate belongs to the commodity of the chosen stage. At a rate of 4,000 and 250 kg the value
  // below is 1,000,000.
  const rate = rateOf(settings(), stageNamed(typed.Stage ?? '')?.commodity ?? '');
  const value = rate * detailNumber(typed, 'Kg');
  // Members who may not see prices get no note at all, not even the one about a missing value,
  // since that would tell them something about the rates.
  if (!seesPrices()) return null;
  const unvalued = lang(
    'No value set for this stage — it will be tracked in kg only.',
    'Hakuna thamani iliyowekwa kwa hatua hii — itafuatiliwa kwa kilo tu.',
  );
  const valued = (
    <>
      {lang('Value at this stage: ', 'Thamani katika hatua hii: ')}
      <strong>{moneyText(value)}</strong> ({moneyText(rate)}/kg)
    </>
  );
  // A stage without a rate gets the first text. One with a rate but no kilograms yet gets neither,
  // because both pieces are then false.
  return <Hint pieces={[rate === 0 && unvalued, value > 0 && valued]} />;
}

/**
 * Returns the first problem found, or false when the request may be sent. The checks run from the
 * locations to the weight and then the reason.
 */
function requestProblem(typed: Typed): string | false {
  const [from, to] = [typed['From location ID'], typed['To location ID']];
  // A missing location gets the same message as two equal ones, since in either case there is no
  // route.
  if (!from || !to || from === to)
    return lang('From and To locations must be different.', 'Maeneo ya Kutoka na Kwenda lazima yawe tofauti.');
  if (detailNumber(typed, 'Kg') <= 0) return lang('Enter how many kg are moving.', 'Weka kilo zinazohamishwa.');
  return (
    !detailText(typed, 'Reason') &&
    lang('Say why this is moving — the approver needs it.', 'Eleza kwa nini inahamishwa.')
  );
}

async function sendRequest(details: Details) {
  // The form holds only location ids. The names are added at sending, after the spread, so that
  // the record carries readable names beside the ids.
  const saved = await saveRecord('coffee-movement-request', {
    ...details,
    'From location': siteName(detailText(details, 'From location ID')),
    'To location': siteName(detailText(details, 'To location ID')),
  });
  // A string result is a message about the save and leaves the member on the form. Any other
  // result moves on to the register of movements.
  if (typeof saved !== 'string') showSection('coffee-movements');
  return saved;
}

/**
 * Gives undefined while the register isn't loaded or no movement is picked, so callers must allow
 * for that.
 */
const movementIn = (details: Details) =>
  movements.data?.find(({ movementId }) => movementId === details['Movement ID']);

function WeighingNote({ typed }: { typed: Typed }) {
  const net = legNetKg(typed);
  const sent = movementIn(typed)?.dispatchedKg ?? 0;
  // Compares the net weight now typed with the weight that left. With 1,000 kg sent and 980 kg net
  // the difference is -20 kg, a share of -2%.
  const share = percentOf(net - sent, sent);
  // The size of the share counts, not its direction, so a gain is flagged as readily as a loss. A
  // policy tolerance that is missing or zero gives way to USUAL_TOLERANCE_PCT.
  const isFlagged = Math.abs(share) > (register.data?.policy?.varianceTolerancePct || USUAL_TOLERANCE_PCT);
  // Nothing is shown until there is a net weight, because an empty form would otherwise look like
  // a total loss.
  if (net <= 0) return null;
  return (
    <Hint
      tone={isFlagged ? 'danger' : 'neutral'}
      pieces={[
        <strong>{lang('Net: ', 'Halisi: ') + kgText(net)}</strong>,
        sent > 0 && lang('Weighed out ', 'Ilipimwa kutoka ') + kgText(sent),
        sent > 0 && `${lang('variance ', 'tofauti ')}${signedKg(net - sent)} (${plusSign(share)}${twoPlaces(share)}%)`,
        isFlagged && `⚠ ${lang('above tolerance — this will be flagged', 'zaidi ya kiwango — itaripotiwa')}`,
      ]}
    />
  );
}

function movementField(status: string): FormField {
  // Only movements in the status that the form continues are offered, so one already weighed out
  // doesn't appear again for weighing out.
  const options = (movements.data ?? [])
    .filter((movement) => movement.status === status)
    .map((movement) => ({
      value: movement.movementId,
      label: dotted(movement.movementRef, routeText(movement)),
      sub: goodsText(movement),
    }));
  return { key: 'Movement ID', en: 'Movement', sw: 'Uhamishaji', kind: 'select', wide: true, options };
}

/**
 * The goods need a positive net weight, worked out by the same legNetKg that feeds the note and
 * the saved record. All three therefore agree on the figure.
 */
function legProblem(typed: Typed): string | false {
  if (!typed['Movement ID']) return lang('Movement not found.', 'Uhamishaji haujapatikana.');
  return (
    legNetKg(typed) <= 0 &&
    lang('Weigh the goods — enter gross + tare, or the net kg.', 'Pima bidhaa — weka jumla + magunia, au kilo halisi.')
  );
}

/**
 * Builds either weighing form. The status says which movements can be picked and also sets the
 * direction: approved goods are weighed out, dispatched goods are weighed in.
 */
function legForm(type: string, status: 'approved' | 'dispatched') {
  const isOut = status === 'approved';
  return coffeeForm(type, [register, driverLists], {
    // The net weight is asked for only while the gross is zero, and gives way to the gross and
    // tare once a gross is typed. Driver fields belong to the weighing out alone.
    fields: (typed) => [
      movementField(status),
      weight('Gross kg', 'Kilo za jumla'),
      weight('Tare kg', 'Kilo za magunia'),
      detailNumber(typed, 'Gross kg') === 0 && weight('Net kg', 'Kilo halisi'),
      count('Bag count', 'Idadi ya magunia'),
      ...(isOut ? driverFields(typed, false) : []),
      { key: 'Remarks', sw: 'Maelezo', kind: 'long' },
    ],
    Note: WeighingNote,
    validate: legProblem,
    async save(typed) {
      // Looked up before the save is awaited, so the fleet gets the movement as found at sending,
      // even if the register is refreshed meanwhile.
      const movement = movementIn(typed);
      // The worked-out net replaces whatever was typed in that field. It is turned into text
      // because form details are text.
      const details = { ...typed, 'Net kg': String(legNetKg(typed)) };
      const saved = await saveRecord(type, details);
      const fleet = fleetSlot.peek();
      // The weighing stands whatever the fleet answers.
      if (typeof saved !== 'string' && movement)
        void (isOut ? fleet?.openTrip(movement, goodsText(movement), details) : fleet?.closeTrip(movement));
      return saved;
    },
    success: () =>
      isOut ? lang('Goods released.', 'Bidhaa zimetolewa.') : lang('Arrival recorded.', 'Kuwasili kumerekodiwa.'),
  });
}

export const MOVEMENT_FORMS: FormTable = {
  ...coffeeForm('coffee-movement-request', [knownBatches, register], {
    // The fields are worked out again from what is typed: the grade appears only for the GREEN
    // stage. The starting location is filled in from the active one, and with fewer than two sites
    // a hint explains how to add them.
    fields: (typed) => [
      {
        key: 'From location ID',
        en: 'From',
        sw: 'Kutoka',
        kind: 'select',
        options: siteOptions(),
        initial: currentLocation()?.id,
      },
      {
        key: 'To location ID',
        en: 'To',
        sw: 'Kwenda',
        kind: 'select',
        options: siteOptions(),
        hint:
          siteOptions().length < 2
            ? lang('Add your sites with the location button first.', 'Kwanza ongeza maeneo yako kwa kitufe cha eneo.')
            : undefined,
      },
      stageField(),
      weight('Kg', 'Kilo'),
      cropField(lang('Any crop', 'Zao lolote')),
      batchField({}),
      typed.Stage === GREEN && gradeField(typed),
      { key: 'Reason', sw: 'Sababu', kind: 'long' },
    ],
    Note: ValueNote,
    validate: requestProblem,
    save: sendRequest,
    // Only an explicit false means that no approval was needed. If the policy is missing, the
    // member is told that the request awaits approval.
    success: () =>
      register.data?.policy?.approvalRequired === false
        ? lang('Movement created and auto-approved.', 'Uhamishaji umeundwa na kuidhinishwa.')
        : lang('Request sent for approval.', 'Ombi limetumwa kwa idhini.'),
  }),
  ...legForm('coffee-movement-dispatch', 'approved'),
  ...legForm('coffee-movement-receipt', 'dispatched'),
};
