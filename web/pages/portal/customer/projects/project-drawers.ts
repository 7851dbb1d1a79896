/*
 * Opens the side drawers that tell a customer about one project: activity, deliverables,
 * certificates, photos and defects. Each opener builds its own texts and rows and passes them to
 * openDrawer, which adds the heading and figures they share. Certificates differ in that their
 * rows and pay buttons come from a loader, which first reloads the invoices to learn what is still
 * owed. Paying leaves the drawer's subject behind: it switches the portal to accounting and hands
 * the invoice and amount to pay.
 */
import type { PortalInvoice } from '#contract/customer-portal/invoice-requests.ts';
import type { Certificate, ClientProject } from '#contract/customer-portal/mode-requests.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { PROJECT_NEWS } from '#contract/teamwork/project-words.ts';
import { counted, inWords } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { word } from '#ui/common-words.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { AdDrawer } from '#widgets/activity-drawer/activity-drawer.tsx';
import { openMode } from '../frame/modes.ts';
import { account, pay } from '../invoices/invoice-data.ts';
import { invoiceOfCertificate, isDelivered, percentOfProject, photosOf, unpaidNet } from './project-rules.ts';

/**
 * Limits the rows only. With 55 photos the subtitle still counts 55, while the drawer lists the
 * first 40.
 */
const MOST_PHOTOS = 40;

export const PROJECT_WORDS = {
  contract: word('Contract', 'Mkataba'),
  invoiced: word('Invoiced', 'Ankara'),
  paid: word('Paid', 'Imelipwa'),
  deliverables: word('Deliverables', 'Kazi za mkataba'),
  certificates: word('Certificates', 'Vyeti'),
  photos: word('Photos', 'Picha'),
};

export const projectStatuses = vocabulary({
  planned: ['Planned', 'Umepangwa'],
  active: ['Active', 'Unaendelea'],
  on_hold: ['On hold', 'Umesitishwa'],
  completed: ['Completed', 'Umekamilika'],
  cancelled: ['Cancelled', 'Umeghairiwa'],
});

const certificateStatuses = vocabulary<string>({ certified: ['Certified', 'Imethibitishwa'] });

/** The words of a defect. */
const snagTerms = vocabulary<string>({
  low: ['Low', 'Ndogo'],
  medium: ['Medium', 'Wastani'],
  high: ['High', 'Kubwa'],
  critical: ['Critical', 'Hatari'],
  open: ['Open', 'Bado'],
});

/**
 * Typed for lookup by any title, since activity titles come from the server. One that is not
 * listed gives undefined, and openActivity then shows the title as it came.
 */
const swahiliNews: Partial<Record<string, string>> = PROJECT_NEWS;

/**
 * False for an amount that was not sent, so dotted leaves it out; an amount of 0 is still shown.
 */
const priced = (label: string, amount: number | undefined) => amount !== undefined && `${label} ${formatMoney(amount)}`;

type Options = Parameters<typeof AdDrawer.open>[0];

/**
 * The caller's options are spread last, so they add to the shared heading and win over it where
 * both set the same key. With a loader, the heading and figures are passed along as what is
 * already known, and the loader supplies the rest.
 */
function openDrawer(project: ClientProject, icon: string, options: Options, load?: () => Promise<Result<Options>>) {
  const { name = '', code, status = '' } = project;
  const percent = percentOfProject(project);
  // An amount the server did not send gets no figure at all, so the customer does not read a
  // missing value as zero.
  const amounts = [
    [PROJECT_WORDS.contract(), project.contractValue],
    [PROJECT_WORDS.invoiced(), project.invoiced],
    [PROJECT_WORDS.paid(), project.received],
  ] as const;
  const shown = {
    title: name,
    hero: {
      icon,
      name,
      sub: dotted(code, status && inWords(projectStatuses.label(status))) || lang('Your project', 'Mradi wako'),
      status: status === 'completed' ? 'done' : 'active',
      statusLabel:
        percent === undefined
          ? lang('In progress', 'Unaendelea')
          : lang(`${percent}% complete`, `${percent}% umekamilika`),
    },
    stats: [
      ...amounts.flatMap(([label, amount]) => (amount === undefined ? [] : { label, value: formatMoney(amount) })),
      ...(percent === undefined ? [] : [{ label: lang('Progress', 'Maendeleo'), value: `${percent}%` }]),
    ],
    ...options,
  };
  if (load) void AdDrawer.openWithLoader(shown, load);
  else AdDrawer.open(shown);
}

/** "Certificates (3)", or the bare label without any. */
const numbered = (label: string, rows: unknown[] = []) => (rows.length > 0 ? `${label} (${rows.length})` : label);

export function openActivity(project: ClientProject): void {
  // Rows run in the reverse of the order received. toReversed works on a copy, so the project's
  // own array, which other views share, keeps its order.
  const { activity = [] } = project;
  openDrawer(project, '📋', {
    eyebrow: lang('Project activity', 'Shughuli za mradi'),
    subtitle: lang(counted(activity.length, 'update'), `Taarifa ${activity.length}`),
    sectionTitle: lang('Timeline', 'Mfuatano'),
    emptyTitle: lang('Nothing recorded yet', 'Bado hakuna kilichorekodiwa'),
    emptyText: lang('Updates appear here as work is done on site.', 'Taarifa huonekana hapa kazi inapofanyika.'),
    rows: activity.toReversed().map(({ title = '', detail, at }) => ({
      name: lang(title, swahiliNews[title] ?? title),
      meta: formatCalendarDate(at),
      note: detail,
      date: at,
    })),
  });
}

export function openDeliverables(project: ClientProject): void {
  openDrawer(project, '📦', {
    eyebrow: lang('Bill of quantities', 'Mchanganuo wa kazi'),
    subtitle: numbered(PROJECT_WORDS.deliverables(), project.deliverables),
    sectionTitle: PROJECT_WORDS.deliverables(),
    emptyTitle: lang('No bill of quantities yet', 'Bado hakuna mchanganuo wa kazi'),
    emptyText: lang(
      'The schedule of work has not been published for this project.',
      'Mchanganuo wa kazi wa mradi huu haujatolewa.',
    ),
    rows: project.deliverables?.map((line) => {
      // Null and missing both mean that there is no percentage, and the note then says no quantity
      // was contracted; 0 is a real value and reads "0% delivered". Rounding is for the text only:
      // 66.7 reads 67%, while isDelivered works from the unrounded figure.
      const percent = line.percentDelivered == null ? undefined : Math.round(line.percentDelivered);
      return {
        icon: isDelivered(line) ? '✅' : '📦',
        name: line.description,
        meta: `${formatQuantity(line.quantityDelivered)} ${lang('of', 'kati ya')} ${formatQuantity(line.quantity)} ${line.unit ?? ''}`,
        note: dotted(
          percent === undefined
            ? lang('No quantity contracted', 'Hakuna idadi kwenye mkataba')
            : lang(`${percent}% delivered`, `${percent}% imefanyika`),
          line.amount !== undefined && formatMoney(line.amount),
        ),
      };
    }),
  });
}

/**
 * Gives one pay button, or an empty array that flatMap drops from the list. How the button pays
 * depends on what is known: the invoice itself, only its id, or only its reference.
 */
function payActions(certificate: Certificate, invoices: PortalInvoice[]) {
  const { invoiceId } = certificate;
  const reference = certificate.invoiceReference ?? invoiceId;
  const invoice = invoiceOfCertificate(certificate, invoices);
  // Without a reference there is nothing to name or pay, and a known invoice with nothing left
  // needs no button. An invoice that was not found proves nothing about payment, so its
  // certificate keeps the button.
  if (!reference || (invoice && unpaidNet(certificate, invoice) === 0)) return [];
  function onClick() {
    // Accounting is opened first in all three cases, so the customer is among the invoices when
    // the payment or the message appears.
    openMode.value = 'accounting';
    if (invoice) return pay(invoice, unpaidNet(certificate, invoice));
    if (invoiceId) {
      // The id is enough to pay by, so a minimal invoice is made up from the certificate, in the
      // base currency. Earlier payments are not known here, so the full net amount is passed on.
      const unlisted = { invoiceId, invoiceNumber: reference, currencyCode: BASE_CURRENCY };
      return pay(unlisted, certificate.netPayable ?? 0);
    }
    // A reference alone cannot be paid, since pay needs an invoice id. The customer is told which
    // one to look for.
    return vxAlert(
      lang(`Open Invoices & Payments to pay ${reference}.`, `Fungua Ankara na Malipo ili kulipa ${reference}.`),
    );
  }
  return {
    icon: '💳',
    label: `${lang('Pay', 'Lipa')} ${certificate.certificateNo ?? reference}`,
    primary: true,
    onClick,
  };
}

export function openCertificates(project: ClientProject): void {
  const { certificates = [] } = project;
  const options = {
    eyebrow: lang('Payment certificates', 'Vyeti vya malipo'),
    subtitle: numbered(PROJECT_WORDS.certificates(), certificates),
    sectionTitle: PROJECT_WORDS.certificates(),
    emptyTitle: lang('No certificate issued yet', 'Bado hakuna cheti kilichotolewa'),
    emptyText: lang(
      'Certificates appear here once work is measured and signed off.',
      'Vyeti huonekana hapa kazi ikipimwa na kuidhinishwa.',
    ),
  };
  // Invoices are reloaded each time the drawer opens, so a payment made since the last load lowers
  // the amount or removes the button.
  openDrawer(project, '🧾', options, async () => {
    const invoices = await account.reload();
    // Succeeds even when the invoices could not be loaded. The certificates come from the project
    // and can still be listed; payActions then works from an empty invoice list.
    return succeed({
      actions: certificates.flatMap((certificate) => payActions(certificate, invoices.ok ? invoices.data.all : [])),
      rows: certificates.map(
        ({ certificateNo = '', certifiedAt, status = '', invoiceReference, periodStart, periodEnd, ...amounts }) => ({
          icon: '🧾',
          name: `${lang('Certificate', 'Cheti')} ${certificateNo}`,
          meta: dotted(
            formatCalendarDate(certifiedAt),
            status && inWords(certificateStatuses.label(status)),
            invoiceReference,
            periodStart && `${formatCalendarDate(periodStart)} → ${formatCalendarDate(periodEnd)}`,
          ),
          note: dotted(
            priced(lang('Gross', 'Jumla'), amounts.grossThisPeriod),
            priced(lang('Retention', 'Zuio'), amounts.retentionAmount),
            priced('VAT', amounts.vatAmount),
            priced(lang('Withholding tax', 'Kodi ya zuio'), amounts.whtAmount),
            priced(lang('Net', 'Halisi'), amounts.netPayable),
          ),
          date: certifiedAt,
        }),
      ),
    });
  });
}

/**
 * Photos are numbered by their place from 1. Each link is resolved against the page's address, so
 * a path such as /api/a.jpg becomes a full URL.
 */
export function openPhotos(project: ClientProject): void {
  const photos = photosOf(project);
  openDrawer(project, '📷', {
    eyebrow: lang('Site diary', 'Kumbukumbu za siku'),
    subtitle:
      photos.length > 0
        ? lang(counted(photos.length, 'photo'), `Picha ${photos.length}`)
        : lang('Site photos', 'Picha za eneo'),
    sectionTitle: PROJECT_WORDS.photos(),
    emptyTitle: lang('No site photos yet', 'Bado hakuna picha za eneo'),
    emptyText: lang(
      'Photos from site diary entries appear here when your contractor publishes them.',
      'Picha za shajara ya eneo huonekana hapa mkandarasi akizichapisha.',
    ),
    rows: photos.slice(0, MOST_PHOTOS).map((imageUrl, index) => ({
      icon: '📷',
      name: `${lang('Photo', 'Picha')} ${index + 1}`,
      note: lang('Tap to open full size', 'Gusa kuona kwa ukubwa'),
      imageUrl,
      href: new URL(imageUrl, location.href).href,
    })),
  });
}

export function openSnags(project: ClientProject): void {
  // The number in the subtitle counts the rows sent with the project, not its separate
  // openSnagCount. Each row is dated by the first date present, in the order opened, created,
  // reported.
  openDrawer(project, '🔧', {
    eyebrow: lang('Defects & snags', 'Kasoro'),
    subtitle: project.openSnags?.length
      ? numbered(lang('Open items', 'Kasoro zilizopo'), project.openSnags)
      : lang('Items being resolved', 'Kasoro zinazorekebishwa'),
    sectionTitle: lang('Open items', 'Kasoro zilizopo'),
    emptyTitle: lang('No open items listed', 'Hakuna kasoro zilizoorodheshwa'),
    emptyText: lang(
      'Defects being resolved appear here when your contractor records them.',
      'Kasoro zinazorekebishwa huonekana hapa mkandarasi akizirekodi.',
    ),
    rows: project.openSnags?.map(
      ({ reference, severity = '', status = '', description, openedAt, createdAt, reportedAt }) => ({
        icon: '🔧',
        name: reference || lang('Open item', 'Kasoro'),
        meta: dotted(inWords(snagTerms.label(severity)), inWords(snagTerms.label(status))),
        note: description,
        date: openedAt ?? createdAt ?? reportedAt,
      }),
    ),
  });
}
