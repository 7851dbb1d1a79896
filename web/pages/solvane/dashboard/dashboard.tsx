/*
 * Draws an event's home screen from top to bottom: date, countdown and venue badges, the key
 * figures, shortcut tiles and the latest payments. Everything comes from the workspace passed down
 * through the props, and nothing is fetched here. Tiles and buttons hand over to page actions or
 * other sections, and only a payment row opens a dialog of its own, loaded on demand.
 */
import { CalendarDays, CreditCard, Hourglass, MapPin, MessageCircle, Phone, Receipt, UserPlus } from 'lucide-preact';
import { inOrder } from '#contract/in-order.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runPageAction, showSection } from '#core/page-navigation.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card, Tile } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { paymentRecorderName } from '../payments/holders.ts';
import { EVENT_WORDS, methodLabel } from '../words.ts';
import { countdownOf, longDate } from './dashboard-rules.ts';
import { EventKpis } from './event-kpis.tsx';
import './dashboard.css';

/**
 * The most payments the dashboard lists; the rest are reached through the link to the payments
 * section.
 */
const RECENT_PAYMENTS = 6;

function EventStrip({ workspace: { event } }: InEvent) {
  // Undefined when the event has no date, which hides both the countdown and the date badge. Only
  // the 'warn' tone stands out: 'pos' and 'info' are drawn alike, so a distant event and a past
  // one share a colour.
  const countdown = countdownOf(event);
  return (
    <Row id="evStrip" class="vxmh-repeat">
      {event.eventDate && <Badge icon={CalendarDays}>{longDate(event)}</Badge>}
      {countdown && (
        <Badge icon={Hourglass} tone={countdown.tone === 'warn' ? 'warning' : 'info'}>
          {countdown.text}
        </Badge>
      )}
      {event.venue && <Badge icon={MapPin}>{event.venue}</Badge>}
    </Row>
  );
}

/**
 * The first three tiles start a page action that creates something, while the last one only
 * switches to the calls section.
 */
function QuickButtons() {
  return (
    <Grid columns={4} class="vxmh-repeat">
      <Tile icon={UserPlus} title={lang('Add guest', 'Ongeza mwalikwa')} onClick={() => runPageAction('new-guest')} />
      <Tile icon={CreditCard} title={EVENT_WORDS.recordPayment()} onClick={() => runPageAction('new-payment')} />
      <Tile
        icon={Receipt}
        title={lang('Add expense', 'Ongeza matumizi')}
        onClick={() => runPageAction('new-expense')}
      />
      <Tile icon={Phone} title={lang('Call guests', 'Pigia waalikwa')} onClick={() => showSection('calls')} />
    </Grid>
  );
}

function RecentPayments({ workspace: { payments, guestsById } }: InEvent) {
  // The arguments are swapped to put the newest first. toSorted returns a new array, which leaves
  // the workspace's shared payments in their own order, and the cut comes after the sort so that
  // the latest six are taken whatever order they arrived in.
  const recent = payments.toSorted((one, other) => inOrder(other.paidAt, one.paidAt)).slice(0, RECENT_PAYMENTS);
  // An event without payments gets no card at all, not an empty one.
  if (recent.length === 0) return null;
  const viewAll = (
    <Button id="btnDashAllPay" variant="link" onClick={() => showSection('payments')}>
      {lang('View all', 'Yote')}
    </Button>
  );
  // The guest is looked up by id, and a payment whose guest is not found still gets a row, titled
  // with the general word for a guest. A click passes on only the payment's id, so the edit dialog
  // finds the record itself.
  return (
    <Card title={lang('Recent payments', 'Malipo ya karibuni')} actions={viewAll} flush>
      <ItemList>
        {recent.map((payment) => (
          <Item
            key={payment.id}
            leading={<IconBox icon={CreditCard} tone="success" />}
            title={guestsById.get(payment.guestId)?.fullName ?? EVENT_WORDS.guest()}
            detail={dotted(
              formatPhone(guestsById.get(payment.guestId)?.phone),
              methodLabel(payment.method),
              formatCalendarDate(payment.paidAt),
              paymentRecorderName(payment),
            )}
            trailing={
              <Text strong figure>
                {formatMoney(payment.amountTzs)}
              </Text>
            }
            onClick={async () =>
              (await forDialog(import('../payments/edit-payment-dialog.tsx')))?.showEditPayment(payment.id)
            }
          />
        ))}
      </ItemList>
    </Card>
  );
}

/**
 * The whole props object is spread into each part that needs it, so they all read the same
 * workspace. The title and couple names come from the event itself.
 */
function Dashboard(props: InEvent) {
  const { title, coupleNames } = props.workspace.event;
  return (
    <Screen
      title={title}
      description={coupleNames}
      moreActions={[{ label: EVENT_WORDS.sendReport(), icon: MessageCircle, run: () => runPageAction('wa-report') }]}
    >
      <EventStrip {...props} />
      <div>
        <EventKpis {...props} />
      </div>
      <QuickButtons />
      <RecentPayments {...props} />
    </Screen>
  );
}

/**
 * No extra resources are named, since the screen draws on the workspace alone.
 */
export const View = eventView(Dashboard);
