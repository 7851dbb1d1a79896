/*
 * Draws the rental report from two sources: the shared `rentalTotals` and the rows of single
 * record types. `View` names the records needed and hands the finished totals to `Report`, which
 * passes them to `Figures` for the top cards and uses the income parts for the revenue bars.
 * `Figures` and `Compliance` read further rows themselves while rendering, so they rely on the
 * wrappers in `View`.
 */
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Bars, countBars, Kpis } from '../register/panels.tsx';
import { rowsOf } from '../register/records.ts';
import { WithRecords } from '../register/register-list.tsx';
import { TRADE } from '../register/trade-words.ts';
import { damagedZones, earns } from './rental-figures.ts';
import { type RentalTotals, rentalTotals } from './rental-totals.ts';

/**
 * Mixes ready totals with counts taken from rows here. Total revenue and revenue per vehicle are
 * built from income plus extras; damage charges are left out of both and appear in the revenue mix
 * of `Report` instead.
 */
function Figures({ active, late, income, extras, deposits }: RentalTotals) {
  // May be 0 for an empty fleet. The divisions below then use 1, which avoids a division by zero,
  // while the caption still shows the real 0.
  const vehicles = rowsOf('vehicle').length;
  // Just the bookings that pass `earns` enter the average daily rate, in both the sum and the
  // divisor. It is a plain mean per booking, not weighted by length of hire: rates of 50,000 and
  // 70,000 give 60,000 even if one hire lasted far longer.
  const bookings = rowsOf('rental_booking').filter(earns);
  const damages = rowsOf('damage_record');
  // A resolved damage record counts as recovered just like a charged one. With 4 records, of which
  // 1 is charged and 2 are resolved, the caption reads "3 / 4".
  const charged = damages.filter(({ status }) => status === 'charged' || status === 'resolved').length;
  return (
    <Kpis
      cards={[
        {
          label: lang('Active rentals', 'Magari yaliyokodishwa'),
          value: active,
          caption: lang('On hire', 'Yako kwa wateja'),
        },
        {
          label: lang('Utilization', 'Matumizi'),
          value: `${wholePercentOf(active, vehicles || 1)}%`,
          caption: `${active} / ${vehicles}`,
        },
        {
          label: lang('Revenue / vehicle', 'Mapato / gari'),
          value: formatMoney(Math.round((income + extras) / (vehicles || 1))),
          caption: 'RevPAU',
        },
        {
          label: lang('Avg daily rate', 'Wastani kwa siku'),
          value: formatMoney(Math.round(sumBy(bookings, (booking) => booking.rateAmount) / (bookings.length || 1))),
          caption: 'ADR',
        },
        {
          label: lang('Total revenue', 'Jumla ya mapato'),
          value: formatMoney(income + extras),
          caption: lang('Rentals + extras', 'Ukodishaji + nyongeza'),
        },
        {
          label: lang('Deposits held', 'Amana zilizoshikiliwa'),
          value: formatMoney(deposits),
          caption: `${rowsOf('rental_deposit').length} ${lang('tracked', 'zinafuatiliwa')}`,
        },
        { label: lang('Late returns', 'Yaliyochelewa kurudi'), value: late, caption: lang('Overdue', 'Yamechelewa') },
        {
          label: lang('Damage recovery', 'Uharibifu uliotozwa'),
          value: `${wholePercentOf(charged, damages.length)}%`,
          caption: `${charged} / ${damages.length}`,
        },
      ]}
    />
  );
}

/**
 * Counts documents, contracts and damage maps straight from their rows, since `rentalTotals`
 * covers none of these types.
 */
function Compliance() {
  const [documents, contracts, maps] = [
    rowsOf('rental_kyc_document'),
    rowsOf('rental_contract'),
    rowsOf('rental_damage_map'),
  ];
  // The pending row is the number of documents minus this count, so a document with any other
  // status, or none, falls there. The two rows therefore always add up to all documents.
  const verified = documents.filter((document) => document.verificationStatus === 'verified').length;
  const signed = contracts.filter(({ status }) => status === 'signed').length;
  // The last row pairs the number of maps with the sum of `damagedZones` over them: two maps with
  // 3 and 1 damaged zones give "2 / 4" and the word for zones.
  return (
    <Facts
      layout="rows"
      facts={[
        { label: lang('KYC verified', 'Vitambulisho vilivyohakikiwa'), value: verified },
        { label: lang('KYC pending', 'Vitambulisho vinavyosubiri'), value: documents.length - verified },
        { label: lang('Contracts signed', 'Mikataba iliyosainiwa'), value: `${signed} / ${contracts.length}` },
        { label: lang('Signature rate', 'Kiwango cha kusaini'), value: `${wholePercentOf(signed, contracts.length)}%` },
        {
          label: lang('Damage maps', 'Ramani za uharibifu'),
          value: lang(
            `${maps.length} / ${counted(sumBy(maps, damagedZones), 'zone')}`,
            `${maps.length} / sehemu ${sumBy(maps, damagedZones)}`,
          ),
        },
      ]}
    />
  );
}

function Report(totals: RentalTotals) {
  // Works for any rows with an optional `status`. Damage and rate plans are grouped by another
  // field, so they call `countBars` directly.
  const byStatus = (rows: readonly { status?: string }[]) => <Bars rows={countBars(rows, (row) => row.status)} />;
  // These amounts come from the same totals as the cards above. The first two add up to the total
  // revenue card; the third comes on top of it.
  const mix = [
    { label: lang('Rentals', 'Ukodishaji'), amount: totals.income },
    { label: TRADE.extras(), amount: totals.extras },
    { label: TRADE.damageCharges(), amount: totals.damage },
  ];
  // In the rate plan card, a plan with an empty or absent `rentalType` is counted under "all", so
  // it keeps a bar of its own.
  return (
    <>
      <Figures {...totals} />
      <Grid>
        <Card title={lang('Fleet utilization & status', 'Matumizi na hali ya magari')}>
          {byStatus(rowsOf('vehicle'))}
        </Card>
        <Card title={lang('Deposit reconciliation (by status)', 'Amana kwa hali')}>
          {byStatus(rowsOf('rental_deposit'))}
        </Card>
        <Card title={lang('Revenue mix', 'Mchanganuo wa mapato')}>
          <Bars money rows={mix} />
        </Card>
        <Card title={lang('Damage & loss (by severity)', 'Uharibifu kwa ukubwa')}>
          <Bars rows={countBars(rowsOf('damage_record'), (damage) => damage.severity)} />
        </Card>
        <Card title={lang('Bookings by status', 'Ukodishaji kwa hali')}>{byStatus(rowsOf('rental_booking'))}</Card>
        <Card title={lang('KYC & compliance', 'Vitambulisho na mikataba')}>
          <Compliance />
        </Card>
        <Card title={lang('Rate plans', 'Mipango ya bei')}>
          <Bars rows={countBars(rowsOf('rental_rate_plan'), (plan) => plan.rentalType || 'all')} />
        </Card>
      </Grid>
    </>
  );
}

export function View() {
  // The two wrappers together cover the record types read below: five are listed in `types`, and
  // bookings, deposits, extras and damage records come with `rentalTotals`. A card that reads a
  // new type needs it added to the list. The children are functions, so the report is not built
  // before the wrappers call them.
  return (
    <Screen title={lang('Rental reports', 'Ripoti za ukodishaji')}>
      <WithRecords
        types={['vehicle', 'rental_kyc_document', 'rental_contract', 'rental_damage_map', 'rental_rate_plan']}
      >
        {() => <Loaded resource={rentalTotals}>{(totals) => <Report {...totals} />}</Loaded>}
      </WithRecords>
    </Screen>
  );
}
