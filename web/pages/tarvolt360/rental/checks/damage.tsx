/*
 * Puts damage records, damage maps and insurance claims on one screen, each list reading its own
 * record type from the register. Under the claims list stands a summary line worked out from the
 * claim rows. That line reads the rows itself, apart from the list, so it covers the whole set it
 * was given, whatever is typed into a search box.
 */
import type { InsuranceClaim } from '#contract/fleet/rental/rental-records.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { jobNumber } from '../../clearing/clearing-data.ts';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { bookingNumber, rowsOf, vehiclePlate } from '../../register/records.ts';
import { RegisterList, statusColumn, vehicleColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { DamageMaps } from './damage-maps.tsx';

/**
 * Statuses that end a claim. Anything else counts as open, including a status added later, so a
 * new final status has to be entered here too.
 */
const SETTLED = new Set(['paid', 'rejected', 'closed']);

/**
 * Turns the claims into one line of text: a count of open ones, the sum claimed beyond the
 * deductibles, and the sum settled.
 */
function exposureText(claims: readonly InsuranceClaim[]): string {
  // A claim without a status becomes an empty string, which is not in the set, so it counts as
  // open.
  const open = claims.filter(({ status = '' }) => !SETTLED.has(status)).length;
  // The floor of zero works claim by claim. A claim of 500 with a deductible of 200 adds 300,
  // while one of 100 with the same deductible adds 0, not -100, and so takes nothing from the
  // others.
  const exposure = formatMoney(
    sumBy(claims, ({ claimAmount = 0, deductibleAmount = 0 }) => Math.max(claimAmount - deductibleAmount, 0)),
  );
  const recovered = formatMoney(sumBy(claims, (claim) => claim.settledAmount));
  return lang(
    `Open claims ${open} · net exposure ${exposure} · recovered ${recovered}`,
    `Madai yaliyo wazi ${open} · kiasi kinachodaiwa bima ${exposure} · yaliyolipwa ${recovered}`,
  );
}

/**
 * The charge column takes the first amount that is not zero or missing: the customer's charge,
 * then the estimate, then 0. A charge of 0 beside an estimate of 150 therefore shows 150. With no
 * claim rows the summary line is left out, so a row of zeros never appears.
 */
export function View() {
  const claims = rowsOf('insurance_claim');
  return (
    <Screen
      title={lang('Damage & penalties', 'Uharibifu na adhabu')}
      mainAction={newAction('damage', lang('Damage', 'Uharibifu'))}
    >
      <RegisterList<'damage_record'>
        type="damage_record"
        needs={['vehicle']}
        search={lang('Search damage…', 'Tafuta uharibifu…')}
        columns={[
          textColumn(WORDS.description(), (damage) => damage.description, { strong: true }),
          vehicleColumn(),
          textColumn(TRADE.severity(), (damage) => label(damage.severity)),
          amountColumn(TRADE.charge(), (damage) => damage.customerChargeAmount || damage.estimatedChargeAmount || 0),
          statusColumn(),
        ]}
      />
      <DamageMaps
        heading={lang('Damage maps', 'Ramani za uharibifu')}
        empty={lang('No damage maps yet.', 'Bado hakuna ramani za uharibifu.')}
      />
      <RegisterList<'insurance_claim'>
        type="insurance_claim"
        needs={['rental_booking', 'vehicle']}
        heading={lang('Insurance & liability claims', 'Madai ya bima')}
        buttons={[newAction('insuranceClaim', lang('Claim', 'Dai'))]}
        searchText={(claim) => [claim.policyNumber, claim.referenceNumber]}
        empty={lang(
          'No insurance claims yet. Log cargo, liability or own-damage claims and track them through to settlement.',
          'Bado hakuna madai ya bima. Yaandike hapa na uyafuatilie hadi yalipwe.',
        )}
        columns={[
          textColumn(WORDS.type(), (claim) => label(claim.claimType), { strong: true }),
          textColumn(lang('Insurer', 'Kampuni ya bima'), (claim) => claim.insurer),
          textColumn(
            lang('Linked to', 'Linahusu'),
            (claim) =>
              dotted(bookingNumber(claim.bookingId), vehiclePlate(claim.vehicleId), jobNumber(claim.clearingJobId)),
            { phone: 'double' },
          ),
          amountColumn(lang('Claim', 'Dai'), (claim) => claim.claimAmount),
          amountColumn(lang('Settled', 'Kilicholipwa'), (claim) => claim.settledAmount ?? 0),
          statusColumn(),
        ]}
      />
      {claims.length > 0 && <p class="muted">{exposureText(claims)}</p>}
    </Screen>
  );
}
