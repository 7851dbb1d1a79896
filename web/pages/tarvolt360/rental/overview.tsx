/*
 * Draws the start screen of car rental: key figures on top, then bookings, payments and checks in
 * the main column, with money, due returns and damage beside them. Everything under the key
 * figures waits for rentalTotals, whose four amounts feed the money bars. The payment badges wait
 * for moduleLinks as well, and the latest checks for the record types that their lines mention.
 * The helper functions take their rows from the register each time they are called and keep
 * nothing between calls.
 */
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import type { RentalBooking } from '#contract/fleet/rental/rental-records.ts';
import { inOrder } from '#contract/in-order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { AttentionCard, overdueReturns } from '../register/attention.tsx';
import { statusLook } from '../register/display.ts';
import { newAction } from '../register/openers.ts';
import { Bars, Kpis, type RecordLine, RecordLines, StatusBoard } from '../register/panels.tsx';
import { bookingNumber, moduleLinks, rowsOf, vehiclePlate } from '../register/records.ts';
import { WithRecords } from '../register/register-list.tsx';
import { TRADE } from '../register/trade-words.ts';
import { copyDeskLink } from './bookings/desk-link.ts';
import { RentalCalendar } from './bookings/rental-calendar.tsx';
import { lacksCover } from './rental-figures.ts';
import { rentalCards, rentalTotals } from './rental-totals.ts';

/**
 * Builds the warning lines that the attention card shows after the overdue returns. The line names
 * the customer, and falls back to the plate when customerName is missing or empty, which is why
 * the card needs vehicles as well as bookings.
 */
function coverageGateItems(): RecordLine[] {
  // The filter has to come before the cut. With the cut first, a booking without cover in seventh
  // place would not show, even if the six before it were all in order.
  return rowsOf('rental_booking')
    .filter(lacksCover)
    .slice(0, 6)
    .map(({ bookingId, bookingNumber, customerName, vehicleId }) => ({
      type: 'rental_booking',
      id: bookingId,
      text: `${lang('Insurance not verified', 'Bima haijahakikiwa')} — ${bookingNumber ?? TRADE.booking()} (${customerName || vehiclePlate(vehicleId)})`,
    }));
}

/**
 * The links are loaded here and not by the screen, so the rest of the main column can be drawn
 * while the badges still wait.
 */
function PaymentBadges() {
  return (
    <Loaded resource={moduleLinks}>
      {(links) => {
        // A link of the booking's own decides the badge, even on a booking that isCounted leaves
        // out. Without a link, a counted booking shows as pending and any other gets no badge. So
        // a booking with a payments link but no tra_vfd link shows the link's status under Payment
        // and pending under EFD.
        const linkLook = (booking: RentalBooking, module: string) => {
          const own = links.find((link) => link.recordId === booking.bookingId && link.targetModule === module);
          // Nobody waits for the payment of a cancelled booking.
          return own || isCounted(booking) ? statusLook(own?.status ?? 'pending') : undefined;
        };
        // Shows the first eight bookings in the order of the register, whatever their status. A
        // booking without a deposit amount shows 0.
        return (
          <Table<RentalBooking>
            cards
            label={lang('Payment badges', 'Hali ya malipo')}
            rows={rowsOf('rental_booking').slice(0, 8)}
            empty={lang('No rental payment records.', 'Hakuna rekodi za malipo.')}
            columns={[
              textColumn(TRADE.booking(), (booking) => booking.bookingNumber, { nowrap: true }),
              amountColumn(TRADE.deposit(), (booking) => booking.depositAmount ?? 0),
              badgeColumn(lang('Payment', 'Malipo'), (booking) => linkLook(booking, 'payments')),
              badgeColumn('EFD', (booking) => linkLook(booking, 'tra_vfd')),
            ]}
          />
        );
      }}
    </Loaded>
  );
}

/** Newest first, whichever way the vehicle went. */
function latestChecks(): RecordLine[] {
  // The two kinds of check keep their ids under different names, so both are brought to one shape
  // before they are mixed. The added fields come after the spread, so a field of the same name on
  // the check can't replace them. The constant types let each line still say which record it
  // opens.
  const lines = [
    ...rowsOf('handover_check').map((check) => ({
      ...check,
      type: 'handover_check' as const,
      id: check.handoverCheckId,
      kind: lang('Handover', 'Makabidhiano'),
    })),
    ...rowsOf('return_check').map((check) => ({
      ...check,
      type: 'return_check' as const,
      id: check.returnCheckId,
      kind: TRADE.return(),
    })),
  ];
  // The joined list holds all handovers before all returns, so it has to be sorted as a whole.
  // Swapping the arguments of inOrder turns the order round to newest first. Nothing is cut here:
  // the screen passes a limit of six to RecordLines, which is only right because the newest
  // already lead.
  return lines
    .toSorted((one, other) => inOrder(other.createdAt, one.createdAt))
    .map(({ type, id, kind, bookingId, vehicleId }) => ({
      type,
      id,
      text: dotted(kind, bookingNumber(bookingId)),
      detail: vehiclePlate(vehicleId),
    }));
}

function DamageHistory() {
  // Waived damage is dropped before the cut, so it doesn't use up one of the six places.
  const latest = rowsOf('damage_record')
    .filter(({ status }) => status !== 'waived')
    .slice(0, 6);
  // A record without a description gets an empty text, while its plate and charge still show in
  // the detail.
  return (
    <RecordLines
      lines={latest.map(({ damageId, description = '', vehicleId, customerChargeAmount }) => ({
        type: 'damage_record',
        id: damageId,
        text: description,
        detail: dotted(vehiclePlate(vehicleId), formatMoney(customerChargeAmount)),
      }))}
    />
  );
}

export function View() {
  // The key figures stand outside the Loaded block, so rentalCards is called even while the totals
  // are still on their way. The attention card gets a function instead of a finished list, so its
  // lines are built when the card calls it.
  return (
    <Screen
      title={lang('Car rental', 'Ukodishaji magari')}
      description={lang(
        'Bookings, handovers, returns and damage charges',
        'Ukodishaji, makabidhiano, urejeshaji na tozo za uharibifu',
      )}
      mainAction={newAction('rental', lang('New booking', 'Ukodishaji mpya'))}
      moreActions={[copyDeskLink()]}
    >
      <div class="vxmh-repeat">
        <Kpis cards={rentalCards()} />
      </div>
      <Loaded resource={rentalTotals}>
        {({ income, extras, deposits, damage }) => (
          <Grid columns="main-side" align="start">
            <Stack>
              <Card title={lang('Booking pipeline', 'Mchakato wa ukodishaji')}>
                <StatusBoard title={TRADE.bookings()} records={rowsOf('rental_booking')} />
                <RentalCalendar />
              </Card>
              <Card flush title={lang('Payment badges', 'Hali ya malipo')}>
                <PaymentBadges />
              </Card>
              <Card title={lang('Latest handovers and returns', 'Makabidhiano na urejeshaji wa karibuni')}>
                <WithRecords types={['handover_check', 'return_check', 'rental_booking', 'vehicle']}>
                  {() => (
                    <RecordLines most={6} lines={latestChecks()} empty={lang('No checks yet', 'Bado hakuna ukaguzi')} />
                  )}
                </WithRecords>
              </Card>
            </Stack>
            <Stack>
              <Card title={lang('Revenue & deposits', 'Mapato na amana')}>
                <Bars
                  money
                  rows={[
                    { label: lang('Rental income', 'Mapato ya ukodishaji'), amount: income },
                    { label: TRADE.extras(), amount: extras },
                    { label: lang('Deposits', 'Amana'), amount: deposits },
                    { label: TRADE.damageCharges(), amount: damage },
                  ]}
                />
              </Card>
              <AttentionCard
                title={lang('Returns due', 'Yanayotakiwa kurudi')}
                needs={['rental_booking', 'vehicle']}
                only
                own={() => [...overdueReturns(), ...coverageGateItems()]}
              />
              <Card title={lang('Damage history', 'Historia ya uharibifu')}>
                <DamageHistory />
              </Card>
            </Stack>
          </Grid>
        )}
      </Loaded>
    </Screen>
  );
}
