/*
 * Shows a document job beside its preview: downloads once the job is unlocked, ways to pay until
 * then. Paying online and finishing on WhatsApp both send the tenant and the buyer's email for the
 * job, then hand the server's newer job to keepPurchase before another page is opened. The job,
 * email, shop and template travel together as one set of props through all the parts here.
 */
import { CreditCard, Download, MessageCircle } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import type { DocTemplate, PreviewBlock, PublicJob } from '#contract/attorneys/shop/shop.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { addressOf } from '#core/requests/call.ts';
import { fail, withQuery } from '#core/requests/request.ts';
import { goToUnasked } from '#core/unsaved-work.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { shownName } from '../labels/human-label.ts';
import { docTemplateTitle } from '../shop/template-words.ts';
import { buyIntent, keepPurchase, type Shop, shopApi } from './shop-state.ts';

/**
 * The template is undefined when the shop has none under the chosen slug; price and title then
 * come from the job alone.
 */
interface Purchase {
  job: PublicJob;
  email: string;
  shop: Shop;
  template: DocTemplate | undefined;
}

/**
 * Used when the job brings neither blocks nor lines. An empty list of lines counts as brought and
 * is not replaced.
 */
const USUAL_LINES = [
  '1. PARTIES',
  'BETWEEN the First Party and the Second Party.',
  '2. OPERATIVE PROVISIONS',
  'The parties agree to the terms set out in this instrument.',
  'IN WITNESS WHEREOF the parties have signed.',
];

async function startCheckout({ job, email, shop: { tenantId, site }, template }: Purchase) {
  // The buyer leaves this page to pay, so the return address names the job, the shop, the email
  // and the document. It is built from the origin and the path, which drops the query the page has
  // now.
  const query = { job: job.jobId, tenantId, slug: site.slug, email, doc: template?.slug };
  const redirectUrl = withQuery(location.origin + location.pathname, query);
  const opened = await shopApi.call('POST /attorneys/public/doc-jobs/:jobId/checkout', {
    params: job,
    body: { tenantId, redirectUrl, email },
  });
  if (!opened.ok) return opened;
  const { checkoutUrl, paymentLink = {} } = opened.data;
  // The first address that is not empty wins, the reply's own before those of the payment link.
  // The origin serves as the base for a relative one: '/pay/7' becomes a full address on this
  // site, where new URL would throw without a base. A full address is not changed by the base.
  const told = checkoutUrl || paymentLink.providerCheckoutUrl || paymentLink.checkoutUrl || paymentLink.paymentLinkUrl;
  const address = told && safeWebUrl(new URL(told, location.origin).href);
  // The reply is laid over the job already held, so fields it leaves out survive. This comes
  // before the move to the payment page, after which this page may be gone.
  keepPurchase({ ...job, ...opened.data.job }, email);
  if (address) await goToUnasked(address);
  // A missing address is no failure if the job came back unlocked, since there is nothing left to
  // pay.
  return address || opened.data.job?.unlocked
    ? opened
    : fail(lang('The payment page could not be opened.', 'Ukurasa wa malipo haukufunguka.'));
}

async function startWhatsAppHandoff({ job, email, shop: { tenantId } }: Purchase) {
  const handed = await shopApi.call('POST /attorneys/public/doc-jobs/:jobId/whatsapp-handoff', {
    params: job,
    body: { tenantId, email },
  });
  if (!handed.ok) return handed;
  // Stored before the address is looked at, so the newer job is kept even when the firm has no
  // WhatsApp address and the handoff ends in a failure.
  keepPurchase({ ...job, ...handed.data.job }, email);
  if (!handed.data.whatsappUrl)
    return fail(lang('This firm takes no orders on WhatsApp.', 'Kampuni hii haipokei oda kwa WhatsApp.'));
  openAnsweredPage(handed.data.whatsappUrl);
  return handed;
}

function Preview({ job: { preview = {}, unlocked }, template }: Purchase) {
  const { blurDoc, blurLines = USUAL_LINES, heading } = preview;
  const stored = blurDoc?.title || heading;
  // The template's own words are used only while the stored title is still the template's title. A
  // job stored under another title shows that one.
  const title = template && template.title === stored ? docTemplateTitle(template) : shownName(stored);
  // Without blocks, the lines are joined with spaces into a single block. It has no kind, so it is
  // drawn as a plain paragraph.
  const blocks: PreviewBlock[] = blurDoc?.blocks ?? [{ text: blurLines.join(' ') }];
  return (
    <Card title={title || lang('Legal document', 'Waraka wa kisheria')} description={shownName(blurDoc?.meta)}>
      <div class={classNames('shop-paper', !unlocked && 'is-locked')} aria-hidden={!unlocked}>
        {blocks.map(({ kind = 'p', text }) => (
          <p>{kind === 'h' || kind === 'parties' ? <b>{text}</b> : text}</p>
        ))}
      </div>
    </Card>
  );
}

function Downloads({ job, email, shop: { tenantId } }: Purchase) {
  // A link sends no body, so the tenant and the email, which the payment calls send in theirs, go
  // into the query here.
  const address = (format: string) =>
    addressOf('GET /attorneys/public/doc-jobs/:jobId/download', { params: job, query: { tenantId, email, format } });
  return (
    <Card title={lang('Your document is ready', 'Waraka wako uko tayari')}>
      <Stack gap="small">
        <LinkButton variant="primary" icon={Download} href={address('pdf')}>{`${WORDS.download()} PDF`}</LinkButton>
        <LinkButton icon={Download} href={address('docx')}>{`${WORDS.download()} Word`}</LinkButton>
      </Stack>
    </Card>
  );
}

function Payment(purchase: Purchase) {
  // The job's price comes before the template's, and a price of 0 on the job counts as a price. If
  // neither has one, `price` is false and no amount is formatted.
  const priceTzs = purchase.job.priceTzs ?? purchase.template?.priceTzs;
  const price = priceTzs !== undefined && formatMoney(priceTzs);
  // Goes straight to checkout when the intent to buy was set before this part appeared. The flag
  // is read with peek, which does not subscribe to it, and is cleared at once so that a later
  // mount does not start a second checkout.
  useEffect(() => {
    if (buyIntent.peek()) void startCheckout(purchase);
    buyIntent.value = false;
  }, []);
  return (
    <Card title={lang('Pay to unlock your document', 'Lipa ili kufungua waraka wako')}>
      <Stack gap="small">
        <Button
          variant="primary"
          icon={CreditCard}
          onClick={() => runRequest({ request: () => startCheckout(purchase) })}
        >
          {dotted(lang('Pay now', 'Lipa sasa'), price)}
        </Button>
        <Button icon={MessageCircle} onClick={() => runRequest({ request: () => startWhatsAppHandoff(purchase) })}>
          {lang('Finish on WhatsApp', 'Malizia kwa WhatsApp')}
        </Button>
      </Stack>
    </Card>
  );
}

/**
 * The job's unlocked flag alone chooses between downloads and payment; the preview is shown in
 * both cases.
 */
export function PurchaseView(purchase: Purchase) {
  return (
    <Grid align="start">
      {purchase.job.unlocked ? <Downloads {...purchase} /> : <Payment {...purchase} />}
      <Preview {...purchase} />
    </Grid>
  );
}
