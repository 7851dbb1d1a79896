/*
 * Draws the public shop where a visitor picks a document template and returns to documents already
 * ordered. ShopPage takes the firm's name, tagline and WhatsApp number from the `shop` resource
 * and hands the loaded data to Content, which shows the document page, an empty state or the
 * catalogue. That choice rests on signals in shop-state.ts: a click on an offer or an earlier
 * order only changes them, and the page redraws from there.
 */
import { MessageCircle, ShoppingCart } from 'lucide-preact';
import { type DocTemplate, normalizePhoneDigits } from '#contract/attorneys/shop/shop.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { LazyView } from '#shell/portal/lazy-view.tsx';
import { VisitorPage } from '#shell/portal/visitor-page.tsx';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { docTemplateDescription, docTemplateTitle } from '../shop/template-words.ts';
import {
  chosenSlug,
  type Order,
  ordered,
  purchase,
  returnToOrdered,
  selectTemplate,
  type Shop,
  shop,
  slugOf,
} from './shop-state.ts';
import './shop-page.css';

/**
 * The import runs when the document page is first needed, so a visitor who only browses does not
 * load it. Being a module constant, it is the same function at each render.
 */
const loadDocumentPage = () => import('./document-page.tsx');

/**
 * The number is picked first and read afterwards: the inquiry number, else the website's WhatsApp,
 * else its phone. It is then tried as a Tanzanian, Kenyan and Rwandan number in that order, and
 * the first non-empty result wins. An inquiry number that none of them accepts gives '' without
 * falling back to the website, and ShopPage then leaves out the WhatsApp button.
 */
function firmWhatsappDigits({ legalInquiryWhatsapp, website }: Shop['site']): string {
  const number = legalInquiryWhatsapp || website?.whatsapp || website?.phone || '';
  return ['TZ', 'KE', 'RW'].map((country) => normalizePhoneDigits(number, country)).find(Boolean) ?? '';
}

/**
 * Cover and Buy share one handler that only chooses the template; no order is made here. A
 * template without a price shows as 0.
 */
function Offer({ template }: { template: DocTemplate }) {
  const title = docTemplateTitle(template);
  const open = () => selectTemplate(template);
  return (
    <Card class="shop-offer">
      <Stack gap="small">
        <button type="button" class="shop-cover" aria-label={title} onClick={open}>
          <b>{title.charAt(0).toUpperCase()}</b>
          {lang('Document', 'Waraka')} · {template.jurisdiction || 'TZ'}
        </button>
        <h2>{title}</h2>
        <p class="muted">{docTemplateDescription(template)}</p>
        <Row justify="between">
          <strong>{formatMoney(template.priceTzs ?? 0)}</strong>
          <Button icon={ShoppingCart} onClick={open}>
            {lang('Buy', 'Nunua')}
          </Button>
        </Row>
      </Stack>
    </Card>
  );
}

/**
 * `template` is undefined when the ordered slug is not in the present catalogue. The notice then
 * has no title, but its button still works, because returnToOrdered needs the order alone.
 */
function OrderedDocument({ order, template }: { order: Order; template: DocTemplate | undefined }) {
  const { job } = order;
  return (
    <Notice
      title={template && docTemplateTitle(template)}
      tone={job.unlocked ? 'success' : 'info'}
      actions={
        <Button size="small" onClick={() => returnToOrdered(order)}>
          {lang('Open my document', 'Fungua waraka wangu')}
        </Button>
      }
    >
      {job.unlocked
        ? lang('Your paid document is ready to download.', 'Waraka uliolipia uko tayari kupakuliwa.')
        : lang('Your document is prepared and awaits payment.', 'Waraka wako umeandaliwa na unasubiri malipo.')}
    </Notice>
  );
}

/** All that is paid for. Of the rest, the latest alone: it may be one that was given up. */
const isWithinReach = ({ job }: Order, place: number) => job.unlocked || place === 0;

/**
 * An open purchase is checked first, so it shows even if its template is absent from the list.
 * Without one, the chosen slug must match a template; an unknown `doc` in the address falls
 * through to the catalogue.
 */
function Content({ templates }: Shop) {
  if (purchase.value || templates.some((template) => slugOf(template) === chosenSlug.value))
    return <LazyView load={loadDocumentPage} />;
  if (templates.length === 0)
    return <EmptyState>{lang('No documents are on sale yet.', 'Bado hakuna nyaraka zinazouzwa.')}</EmptyState>;
  return (
    <Stack>
      {ordered.value.filter(isWithinReach).map((order) => (
        <OrderedDocument
          key={order.job.jobId}
          order={order}
          template={templates.find((template) => slugOf(template) === order.slug)}
        />
      ))}
      <Grid columns={3}>
        {templates.map((template) => (
          <Offer key={template.templateId} template={template} />
        ))}
      </Grid>
    </Stack>
  );
}

/**
 * Until the shop has loaded, `site` is an empty object and the heading falls back to the general
 * words. A 404 gets its own hint, since it means that no shop was found for this address; other
 * states are left to Loaded.
 */
export function ShopPage() {
  const state = shop.state.value;
  const site = shop.data?.site ?? {};
  const whatsapp = firmWhatsappDigits(site);
  // With no Swahili tagline, the plain one serves for both languages; with no tagline, the general
  // sentence is shown.
  const tagline = site.branding?.tagline;
  return (
    <VisitorPage
      title={site.branding?.title || lang('Legal documents', 'Nyaraka za kisheria')}
      subtitle={
        (tagline && lang(tagline, site.website?.taglineSw || tagline)) ||
        lang('Answer a few questions, pay and download.', 'Jibu maswali machache, lipa na upakue.')
      }
      actions={
        whatsapp && (
          <LinkButton newTab icon={MessageCircle} href={`https://wa.me/${whatsapp}`}>
            WhatsApp
          </LinkButton>
        )
      }
    >
      {state.status === 'failed' && state.failure.status === 404 ? (
        <EmptyState>
          {lang(
            'Open this page from your law firm’s link.',
            'Fungua ukurasa huu kupitia kiungo cha kampuni yako ya sheria.',
          )}
        </EmptyState>
      ) : (
        <Loaded resource={shop}>{(found) => <Content {...found} />}</Loaded>
      )}
    </VisitorPage>
  );
}
