/*
 * Holds the templates and requests of the shop and carries a request from answers to a paid,
 * printable document. openJob copies the title, price and filled text into the request, so a later
 * change to the template leaves it alone. bookSale raises or settles an invoice that is tied to
 * the request by SHOP_SALE and the jobId. The follower of those documents uses the same pair to
 * find the request again and keep its payment state in step. jobFileReply lays out the stored
 * draft as a paper.
 */
import * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import { type Answers, type DocJob, type DocTemplate, missingAnswers } from '#contract/attorneys/shop/shop.ts';
import { inBoth } from '#contract/both-languages.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { emailAddress, longText, requiredName } from '#contract/field-shapes.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { lineWithVatIncluded, vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { customerWhoTyped } from '#server/accounting/parties/party-books.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineFirmRecords } from '../firm-records.ts';
import { letterheadOf, paperReply, type Passage } from '../papers.ts';

/**
 * The name, price and text are copies taken when the request was opened, not links to the
 * template.
 */
export interface StoredJob extends DocJob {
  templateName: string;
  priceTzs: number;
  draftText: string;
  checkoutSessionId?: string;
  /**
   * An ISO time. Its presence is what adds the seal line to the paper.
   */
  sealedAt?: string;
}

type StoredTemplate = DocTemplate & { samples?: { name: string; storedName: string }[] };

export const docTemplates = defineFirmRecords<StoredTemplate, 'templateId'>('document template', 'templateId');
export const docJobs = defineFirmRecords<StoredJob, 'jobId'>('document request', 'jobId', 'checkoutSessionId');

/** What the public may see: the text that is for sale stays behind. */
export function catalogueOf(context: TenantContext): DocTemplate[] {
  // A template without an active flag is shown, as only an explicit false hides it. A missing
  // sortOrder counts as 0, so orders 2, none and 1 come out as none, 1, 2, and equal ones keep the
  // order of the list.
  return docTemplates
    .list(context)
    .filter(({ active }) => active !== false)
    .toSorted((first, second) => (first.sortOrder ?? 0) - (second.sortOrder ?? 0))
    .map((template) =>
      only(template, 'templateId', 'slug', 'title', 'description', 'jurisdiction', 'priceTzs', 'interviewSchema'),
    );
}

export const jobInput = v.object({
  templateId: v.string(),
  mode: v.picklist(['firm_review', 'diy_download']),
  submitterName: requiredName(inBoth(['Name is required.', 'Jina linahitajika.'])),
  submitterEmail: v.optional(emailAddress),
  answers: v.record(v.string(), longText),
  disclaimerAck: v.boolean(),
});

/**
 * With partyName answered as Asha, “{{ partyName }}” becomes “Asha”; an unknown or empty key
 * leaves a line to fill in by hand. Object.hasOwn keeps a key such as “constructor” from finding
 * an inherited member. The replacement is a function, so a “$” in an answer is taken literally.
 */
const filled = (body: string, answers: Answers) =>
  body.replaceAll(
    /\{\{\s*([\w.-]+)\s*\}\}/gu,
    (_, key: string) => (Object.hasOwn(answers, key) && answers[key]) || '__________',
  );

/** As a contract has it: 01/02/2027. */
const written = (answer: string, type: string | undefined) =>
  type === 'date' && /^\d{4}-\d\d-\d\d$/u.test(answer) ? formatDayFirst(answer) : answer;

export function openJob(
  context: TenantContext,
  order: v.InferOutput<typeof jobInput> & { submitterPhone?: string; jobId?: string },
) {
  const template = docTemplates.get(context, order.templateId);
  const { title, priceTzs = 0, bodyTemplate = '', interviewSchema } = template;
  // Only the first missing answer is named, so a buyer is led through them one at a time.
  const [missing] = missingAnswers(template, order.answers);
  if (missing)
    refuse(400, 'answers_missing', [
      `Answer “${missing.label ?? missing.key}” first.`,
      `Jibu “${missing.label ?? missing.key}” kwanza.`,
    ]);
  const questions = interviewSchema?.fields ?? [];
  // Only the questions of the template are kept: an answer under an unknown key is dropped, and an
  // unanswered question is stored as an empty string.
  const answers = Object.fromEntries(questions.map(({ key }) => [key, order.answers[key] ?? '']));
  // Kept apart from the answers, so that a date is stored as 2027-02-01 while the draft reads
  // 01/02/2027.
  const texts = Object.fromEntries(questions.map(({ key, type }) => [key, written(answers[key] ?? '', type)]));
  // A free download counts as paid at once, while one with a price waits for payment. A firm
  // review starts as submitted whatever it costs.
  const bought = priceTzs > 0 ? 'awaiting_payment' : 'paid';
  // The order is spread first so that the reduced answers replace the ones that were sent.
  return docJobs.insert(context, {
    ...order,
    answers,
    priceTzs,
    templateName: title,
    clientName: order.submitterName,
    draftText: filled(bodyTemplate, texts),
    status: order.mode === 'firm_review' ? 'submitted' : bought,
  });
}

/**
 * Written on each invoice of the shop and used to find it again. Changing it would cut stored
 * invoices off from their requests.
 */
const SHOP_SALE = 'attorneys-shop';

/** One paid invoice for the price that the buyer was shown, which includes the VAT of a registered firm. */
export function bookSale(
  context: TenantContext,
  job: StoredJob,
  paymentMethod: 'cash' | 'mobile_money',
  paymentReference?: string,
) {
  const { submitterName: name, submitterEmail: email, submitterPhone: phone } = job;
  // Without an email or phone no customer is looked up, and the invoice carries just the typed
  // name.
  const buyer = email || phone ? customerWhoTyped(context, { name, email, phone }) : undefined;
  const sold = { description: job.templateName, quantity: 1, unitPrice: job.priceTzs };
  const ofJob = { sourceModule: SHOP_SALE, sourceRecordId: job.jobId };
  // An invoice in force that still has money owing is settled instead of raising a second one for
  // the same request.
  const unpaid = documents.list(context, ofJob).find((one) => isInForce(one) && one.outstandingAmount > 0);
  const invoice =
    unpaid ??
    createDocument(context, {
      ...ofJob,
      documentType: 'invoice',
      status: 'sent',
      customerId: buyer?.customerId,
      customerName: buyer?.displayName ?? name,
      customerEmail: email,
      customerPhone: phone,
      lines: [lineWithVatIncluded(sold, vatRateOf(context))],
    });
  // Pays what is still owed, not the price: an invoice of 50,000 with 20,000 already paid takes
  // 30,000 here.
  payDocument(context, invoice, { paidAmount: invoice.outstandingAmount, paymentMethod, paymentReference });
  // Work may start before the money comes in. A request in review or further on keeps its status,
  // since “paid” would send it back.
  const isUnderWay = ['in_review', 'sealed', 'delivered'].includes(job.status);
  return docJobs.update(context, job.jobId, {
    status: isUnderWay ? job.status : 'paid',
    paidAt: now().toISOString(),
  });
}

/** A payment that is taken back in Accounting leaves the request as it was before, and one that comes back pays it. */
followDocumentsOf(SHOP_SALE, (context, before, after) => {
  const { invoiceId, sourceRecordId } = after;
  // The invoice can outlive the request, so a missing one is looked for with find and passed over
  // below.
  const job = docJobs.find(context, sourceRecordId);
  const sales = documents.list(context, { sourceModule: SHOP_SALE, sourceRecordId });
  // Bringing an invoice back into force is refused if another has taken its place, or one request
  // would count as two sales. This stands before the early return so that it holds even when the
  // request itself needs no change.
  const other = sales.find((one) => one.invoiceId !== invoiceId && isInForce(one));
  if (other && isInForce(after) && !isInForce(before))
    refuse(409, 'sold_again', [
      `${other.referenceNumber} has been raised for the same sale since.`,
      `${other.referenceNumber} imeshatolewa kwa mauzo hayohayo.`,
    ]);
  // Any amount above zero counts as paid, so a part payment is enough.
  const isPaid = isInForce(after) && after.paidAmount > 0;
  // When paidAt already agrees with the invoice, nothing is written and the first payment time
  // stays.
  if (!job || isPaid === Boolean(job.paidAt)) return;
  const waiting = job.mode === 'firm_review' ? 'submitted' : 'awaiting_payment';
  // The status moves only if it stands at the expected starting point. When a payment is taken
  // back, a download goes from paid to awaiting_payment, but a request in review stays there and
  // just loses its paidAt.
  const [from, to] = isPaid ? [waiting, 'paid'] : ['paid', waiting];
  docJobs.update(context, job.jobId, {
    status: job.status === from ? to : job.status,
    paidAt: isPaid ? now().toISOString() : undefined,
  });
});

/** A short line in capitals is a heading. */
export function passagesOf({ draftText }: StoredJob): Passage[] {
  // Runs of line breaks count as one and blank lines are dropped. “LEASE AGREEMENT” is a heading,
  // but “12.” is not: it equals its own upper case yet has no letter from A to Z.
  return draftText
    .split(/\n+/u)
    .filter((text) => text.trim())
    .map((text) => ({ text, isHeading: text.length < 80 && /[A-Z]/u.test(text) && text === text.toUpperCase() }));
}

export function jobFileReply(context: TenantContext, job: StoredJob, format: string | undefined): Response {
  const letterhead = letterheadOf(context);
  // Added when the paper is made and never stored in the draft. It is marked as a heading by hand
  // because its small letters would fail the test in passagesOf.
  const seal = job.sealedAt
    ? [{ text: `Reviewed and sealed by ${letterhead[0]} on ${formatDayFirst(job.sealedAt)}.`, isHeading: true }]
    : [];
  const paper = {
    fileName: job.templateName,
    letterhead,
    title: job.templateName,
    passages: [...passagesOf(job), ...seal],
  };
  // Any format other than docx, including none, gives a PDF.
  return paperReply(paper, format === 'docx' ? 'docx' : 'pdf');
}
