/*
 * Shows a customer the progress of one clearing job and takes a request for payment. The token in
 * the page's address identifies the snapshot and goes along with both the read and the payment
 * request. `View` chooses between a plain message and `Tracker` from the token and the state of
 * `tracked`; `Tracker` then spreads the snapshot over its cards. Refreshing reloads that same
 * resource, and the new snapshot flows down again, where `PaymentBox` has to reconcile it with
 * what the visitor has typed.
 */
import { Check, RotateCw } from 'lucide-preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import type { ClearingSnapshot, PaymentChannel } from '#contract/fleet/portal-requests.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { askOnce } from '#core/saves/save.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import {
  cargoStatuses,
  chargeStatuses,
  entryTypes,
  gateStatuses,
  jobStatuses,
  milestoneStatuses,
  milestoneTypes,
  paidAhead,
} from '#features/clearing/clearing-terms.ts';
import { VisitorPage } from '#shell/portal/visitor-page.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

const SERVICE = 'Tarvolt 360 C&F';

/**
 * Read once, when the module loads. `View` tests it before it touches `tracked.state`, so an
 * address without a token leads to the instruction and not to the failure message.
 */
const token = new URLSearchParams(location.search).get('token') ?? '';
const portalData = createModuleData({ changes: { '/tarvolt360': [] } });
const tracked = portalData.resource('GET /tarvolt360/customer-portal/clearing', { query: { token } });

/**
 * The keys are the values sent as `provider`, so they have to stay those of `PaymentChannel`; only
 * the wording comes from `PAID_BY`.
 */
const channels = vocabulary<PaymentChannel>({
  mobile_money: PAID_BY.mobileMoney,
  bank: PAID_BY.bank,
  card: PAID_BY.card,
});

const pageTitle = () => lang('Clearing tracker', 'Ufuatiliaji wa mzigo');
/**
 * Drops parts that are undefined, empty or a lone dash: `barred('A', '-', undefined, 'B')` gives
 * `A | B`. With nothing left the result is empty, which lets callers supply their own text with
 * `||`.
 */
const barred = (...parts: (string | undefined)[]) => parts.filter((part) => part && part !== '-').join(' | ');
const badge = ({ label, tone }: BadgeLook) => <Badge tone={tone}>{label}</Badge>;
const NoRows = () => <EmptyState compact>{lang('Nothing here yet.', 'Bado hakuna kitu hapa.')}</EmptyState>;

/**
 * One card for cargo, charges and account alike: `item` turns a row into the props of `Item`. Rows
 * that are absent from the snapshot look the same as an empty list.
 */
function Listed<Row>({
  title,
  rows = [],
  item,
}: {
  title: string;
  rows?: Row[];
  item: (row: Row) => Parameters<typeof Item>[0];
}) {
  return (
    <Card title={title}>
      {rows.length > 0 ? (
        <ItemList>
          {rows.map((row) => (
            <Item {...item(row)} />
          ))}
        </ItemList>
      ) : (
        <NoRows />
      )}
    </Card>
  );
}

function Milestones({ milestones = [] }: Pick<ClearingSnapshot, 'milestones'>) {
  // The date of completion wins over the planned one. The dash at the end of `detail` is put back
  // after `barred` has removed its parts, so a step without numbers or dates still has a detail
  // line.
  const entries = milestones.map(({ milestoneType, status, ...step }) => ({
    title: (
      <>
        {milestoneTypes.label(milestoneType)} {badge(milestoneStatuses.look(status))}
      </>
    ),
    detail: barred(step.tansadNumber, step.referenceNumber, formatDateTime(step.completedAt || step.plannedAt)) || '-',
    tone: milestoneStatuses.look(status).tone,
    icon: status === 'completed' ? Check : undefined,
  }));
  return (
    <Card title={lang('Customs milestones', 'Hatua za forodha')}>
      {entries.length > 0 ? <Timeline entries={entries} /> : <NoRows />}
    </Card>
  );
}

/**
 * Both the amount and the permission come from the snapshot. The form outlives a refresh, so its
 * suggested amount has to be brought up to date by the effect below; `initial` alone sets just the
 * first one.
 */
function PaymentBox({ snapshot: { finance, payment, generatedAt } }: { snapshot: ClearingSnapshot }) {
  const suggested = payment?.suggestedAmount ?? 0;
  // Compared with `true`, so a snapshot without `payment` leaves the fields and the button
  // disabled.
  const canPay = payment?.canRequestPayment === true;
  const form = useForm<{ amount: number | null; provider: PaymentChannel }, unknown>({
    initial: { amount: suggested, provider: 'mobile_money' },
    // An amount that was cleared or is zero falls back to the suggestion: with 5000 suggested,
    // `null` sends 5000 and 2000 sends 2000. Without permission nothing is called, even if the
    // form is submitted by another way than the disabled button.
    submit: ({ amount, provider }) =>
      canPay
        ? askOnce(() =>
            portalData.call('POST /tarvolt360/customer-portal/clearing/payments/request', {
              query: { token },
              body: { amount: amount || suggested, provider },
            }),
          )
        : undefined,
  });
  // The last amount suggested, kept across renders without causing one. It tells an amount that
  // the page filled in from one that the visitor chose.
  const filledIn = useRef(suggested);
  // Runs when `generatedAt` changes, before the browser paints. Say 5000 was suggested and 3000 is
  // now: a field still at 5000 becomes 3000, even if the visitor has changed the channel, while a
  // typed 2000 stays.
  useLayoutEffect(() => {
    // What was asked for already is no longer meant.
    if (!form.dirty.value || form.values.amount === filledIn.current) form.prefill({ amount: suggested });
    // Must follow the comparison, which needs the earlier suggestion. It moves on even when a
    // typed amount was kept, so the next refresh compares with the newest suggestion.
    filledIn.current = suggested;
  }, [generatedAt]);
  // The large figure is what is owed and stops at zero. A balance of -2000 shows as zero here, and
  // as 2000 paid ahead in `BalanceCard`.
  return (
    <Card
      title={lang('Payment', 'Malipo')}
      description={`${lang('Updated', 'Imesasishwa')}: ${formatDateTime(generatedAt)}`}
    >
      {form.saved.value && (
        <div role="status">
          <Notice tone="success">
            {lang(
              'Payment requested. Your agent will be in touch.',
              'Ombi la malipo limetumwa. Wakala wako atawasiliana nawe.',
            )}
          </Notice>
        </div>
      )}
      <Text size="large" strong figure>
        {formatMoney(Math.max(finance?.openBalanceAmount ?? 0, 0))}
      </Text>
      <Form
        form={form}
        columns={1}
        footer={
          <SubmitButton of={form} disabled={!canPay}>
            {lang('Request payment', 'Omba kulipa')}
          </SubmitButton>
        }
      >
        <MoneyField label={WORDS.amount()} field={form.fields.amount} nullable min={1} disabled={!canPay} />
        <SelectField
          label={lang('Pay by', 'Lipa kwa')}
          field={form.fields.provider}
          options={channels.options()}
          disabled={!canPay}
        />
      </Form>
    </Card>
  );
}

/**
 * A negative balance means money paid in advance, so its sign is turned and the label changes:
 * -1500 becomes 1500 under `paidAhead()`. When the snapshot has no `finance`, the spread passes no
 * props and the balance counts as 0.
 */
function BalanceCard({ openBalanceAmount: balance = 0 }: NonNullable<ClearingSnapshot['finance']>) {
  return balance < 0 ? (
    <KpiCard label={paidAhead()} value={formatMoney(-balance)} />
  ) : (
    <KpiCard label={WORDS.balance()} value={formatMoney(balance)} tone="warning" />
  );
}

function Tracker({ snapshot }: { snapshot: ClearingSnapshot }) {
  // The defaults let the two counts show 0 when the lists are absent. `charges` and `ledger` need
  // none here, since `Listed` supplies its own.
  const { job, packages = [], milestones = [] } = snapshot;
  // The subtitle names one transport document: the container number, else the air waybill, else
  // the bill of lading. In the account list an amount is debit less credit, so an entry with only
  // a credit of 300 shows as -300.
  return (
    <VisitorPage
      service={SERVICE}
      title={job.jobNumber || pageTitle()}
      subtitle={
        barred(job.clientName, job.portPoint, job.containerNumber || job.awbNumber || job.blNumber) ||
        lang('Follow your shipment through customs.', 'Fuatilia mzigo wako forodhani.')
      }
      actions={
        <Button icon={RotateCw} onClick={() => tracked.reload()}>
          {lang('Refresh', 'Onyesha upya')}
        </Button>
      }
    >
      <KpiStrip>
        <KpiCard label={WORDS.status()} value={badge(jobStatuses.look(job.status))} />
        <BalanceCard {...snapshot.finance} />
        <KpiCard label={lang('Packages', 'Mizigo')} value={packages.length} />
        <KpiCard label={lang('Milestones', 'Hatua')} value={milestones.length} />
      </KpiStrip>
      <Grid columns="main-side" align="start">
        <Stack>
          <Listed
            title={lang('Cargo', 'Mizigo')}
            rows={packages}
            item={(cargo) => ({
              title: cargo.containerNumber || cargo.packageNumber,
              detail: barred(cargo.description, cargo.gateStatus && gateStatuses.label(cargo.gateStatus)),
              trailing: badge(cargoStatuses.look(cargo.status)),
            })}
          />
          <Milestones milestones={milestones} />
          <Listed
            title={lang('Charges', 'Gharama')}
            rows={snapshot.charges}
            item={(charge) => ({
              title: charge.chargeName,
              detail: chargeStatuses.label(charge.status),
              trailing: formatMoney(charge.totalAmount),
            })}
          />
        </Stack>
        <Stack>
          <PaymentBox snapshot={snapshot} />
          <Listed
            title={lang('Account', 'Akaunti')}
            rows={snapshot.ledger}
            item={(entry) => ({
              title: entry.reference || entryTypes.label(entry.entryType),
              detail: barred(formatCalendarDate(entry.entryDate), entryTypes.label(entry.entryType)),
              trailing: formatMoney((entry.debitAmount ?? 0) - (entry.creditAmount ?? 0)),
            })}
          />
        </Stack>
      </Grid>
    </VisitorPage>
  );
}

/**
 * Keeps the service name and the page title in place while there is no snapshot to take a job
 * number from.
 */
function Message({ text }: { text: string }) {
  return (
    <VisitorPage service={SERVICE} title={pageTitle()}>
      <Card>
        <EmptyState>{text}</EmptyState>
      </Card>
    </VisitorPage>
  );
}

/**
 * The checks run from the cheapest: no token, then a loaded snapshot, then loading, and what
 * remains counts as unavailable.
 */
export function View() {
  if (!token)
    return (
      <Message
        text={lang(
          'Open the tracker with the link that your clearing agent sent you.',
          'Fungua kwa kiungo ulichotumiwa na wakala wako wa forodha.',
        )}
      />
    );
  // Reading the signal's value during the render subscribes this component, so a change in the
  // request's state renders it again.
  const state = tracked.state.value;
  if (state.status === 'loaded') return <Tracker snapshot={state.data} />;
  if (state.status === 'loading')
    return <Message text={lang('Loading clearing tracker...', 'Inapakia ufuatiliaji...')} />;
  // Any other status ends here with one message, so the visitor is not told the reason.
  return (
    <Message
      text={lang(
        'This tracker is not available. Ask your clearing agent for a new link.',
        'Ufuatiliaji huu haupatikani. Muombe wakala wako kiungo kipya.',
      )}
    />
  );
}
