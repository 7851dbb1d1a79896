/*
 * Shows the SMS balance and price tiers, and sells credits in two ways. The balance and the rate
 * card are shared resources, so the cards read them directly instead of passing them along. Paying
 * online hands the quantity to the checkout, which opens the payment page. A request instead posts
 * the quantity with a payment reference, for money that has already been paid. Both ways apply the
 * same order check before anything is sent.
 */
import { useSignal } from '@preact/signals';
import { Wallet } from 'lucide-preact';
import { quoteSms, type SmsTier } from '#contract/sms-credits/sms-pricing.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actor } from '#core/session/session-store.ts';
import { absoluteUrl } from '#documents/output/addresses.ts';
import { messagingData } from '#features/messaging-data.ts';
import { gatewayBalance } from '#features/sms-sender/gateway-balance.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { numberColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { smsBalance, smsBalanceText } from './sms-balance.ts';
import { orderProblem, smsRateCard, startSmsCheckout } from './sms-checkout.ts';

/** A message can cost 18.5 shillings, so these amounts keep their decimals. */
const shillings = (amount: number) => `TSh ${formatNumber(amount, 2)}`;

/**
 * Gives the texts for the two price rows. A cleared field (`null`) or a quantity below 1 leaves
 * both blank, while a quantity that no tier covers fills only the unit row with a notice and
 * leaves the total blank.
 */
function quoteTexts(tiers: SmsTier[], quantity: number | null): { unit?: string; total?: string } {
  if (quantity === null || quantity < 1) return {};
  const quote = quoteSms(tiers, quantity);
  return quote
    ? { unit: shillings(quote.pricePerSms), total: shillings(quote.total) }
    : { unit: lang('Out of range', 'Nje ya viwango') };
}

/** The company's credits, with its gateways' own balances beneath. */
export function SmsBalanceCard({ id }: { id?: string }) {
  // A waived balance takes the success tone. The caption joins the gateways' texts with dots and
  // is absent while their data is.
  return (
    <LoadedKpi
      id={id}
      icon={Wallet}
      label={lang('SMS balance', 'Salio la SMS')}
      resource={smsBalance}
      caption={gatewayBalance.data?.join(' · ')}
      figures={(balance) => ({ value: smsBalanceText(balance), tone: balance.isWaived ? 'success' : 'accent' })}
    />
  );
}

/**
 * Takes the quantity and reference from the form and adds the user at the moment of sending;
 * `peek` reads the actor without subscribing to it.
 */
const sendRequest = createTypedSave((request: { quantity: number; paymentRef: string | undefined }) =>
  messagingData.call('POST /sms-credits/top-up-request', {
    body: { ...request, requestedByUserId: actor.peek()?.userId },
  }),
);

function TopUpCard({ returnTo }: { returnTo: string }) {
  // Null when the field is emptied, which is why the handlers below turn it into 0 for the order
  // check to refuse.
  const quantity = useSignal<number | null>(1000);
  const reference = useSignal('');
  // Prices wait for a loaded rate card; until then both rows stay blank instead of claiming that
  // the quantity is out of range.
  const quote =
    smsRateCard.state.value.status === 'loaded' ? quoteTexts(smsRateCard.data?.tiers ?? [], quantity.value) : {};

  // The typed payment reference plays no part here, since it belongs to top-ups paid beforehand.
  async function checkOut() {
    // The return address is this page with the section as its fragment: path `/app` and section
    // `credits` end in `/app#credits`. The last argument replaces the checkout's default way of
    // opening the payment page.
    const problem = await startSmsCheckout(
      quantity.value ?? 0,
      `${absoluteUrl(location.pathname)}#${returnTo}`,
      openAnsweredPage,
    );
    // The checkout answers a text only when it could not start, so silence here means that the
    // page was opened.
    if (problem) await vxAlert(problem);
  }

  async function requestTopUp() {
    // A reference of spaces becomes `undefined`, so the request carries none rather than an empty
    // text.
    const request = { quantity: quantity.value ?? 0, paymentRef: reference.value.trim() || undefined };
    // Checked before the save: an emptied field arrives as 0 and stops here with a message.
    const problem = orderProblem(request.quantity);
    if (problem) return vxAlert(problem);
    // The save yields a warning beside the result, so a good result alone does not yet mean plain
    // success.
    const { result, warning } = await sendRequest(request);
    if (!result.ok)
      return vxAlert(
        failureText(result, {
          opening: lang('Submit failed: ', 'Imeshindwa kuwasilisha: '),
          fallback: String(result.status),
        }),
      );
    // A warning takes the place of the success message and leaves the reference in its field; it
    // is cleared only after a request without one.
    if (warning) return vxAlert(warning);
    reference.value = '';
    return vxAlert(
      lang(
        'Top-up request submitted. The Vexla team will credit your balance after confirming payment.',
        'Ombi la kuongeza salio limewasilishwa. Timu ya Vexla itaongeza salio lako baada ya kuthibitisha malipo.',
      ),
    );
  }

  return (
    <Card title={lang('Buy SMS credits', 'Nunua salio la SMS')}>
      <Stack>
        <FormGrid>
          <NumberField nullable field={quantity} label={lang('Number of SMS', 'Idadi ya SMS')} />
          <TextField
            field={reference}
            label={lang('Payment reference', 'Kumbukumbu ya malipo')}
            hint={lang('For a top-up that you have already paid.', 'Kwa salio ambalo umeshalilipia.')}
          />
        </FormGrid>
        <Facts
          layout="rows"
          facts={[
            { label: lang('Price per SMS', 'Bei kwa SMS'), value: quote.unit },
            { label: lang('Total', 'Jumla'), value: quote.total, strong: true },
          ]}
        />
        <Row justify="end">
          <Button onClick={requestTopUp}>{lang('Request top-up', 'Omba kuongezewa')}</Button>
          <Button variant="primary" onClick={checkOut}>
            {lang('Pay online', 'Lipa mtandaoni')}
          </Button>
        </Row>
      </Stack>
    </Card>
  );
}

/** The balance, the prices and both ways to buy. `returnTo` is the section that the payment page leads back to. */
export function SmsCreditsView({ returnTo }: { returnTo: string }) {
  // Asked for here, on behalf of the cards below that only read the shared data.
  useFresh(smsBalance);
  useFresh(smsRateCard);
  return (
    <>
      <KpiStrip>
        <SmsBalanceCard />
      </KpiStrip>
      <Grid align="start">
        <TopUpCard returnTo={returnTo} />
        <Card flush title={lang('Prices', 'Bei')}>
          <Loaded resource={smsRateCard}>
            {(scheme) => (
              <Table<SmsTier>
                cards={false}
                rows={scheme?.tiers ?? []}
                empty={lang('No pricing tiers configured yet.', 'Bado hakuna viwango vya bei.')}
                columns={[
                  numberColumn(lang('From', 'Kuanzia'), (tier) => tier.minQuantity ?? 0),
                  numberColumn(lang('To', 'Hadi'), (tier) => tier.maxQuantity ?? 0),
                  numberColumn(lang('Price / SMS', 'Bei / SMS'), (tier) => tier.pricePerSms, {
                    format: shillings,
                    strong: true,
                  }),
                ]}
              />
            )}
          </Loaded>
        </Card>
      </Grid>
    </>
  );
}
