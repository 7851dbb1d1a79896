/*
 * Builds the full HTML page of a printable document from its model, company context and template.
 * `buildPrintHtml` settles title, colour, paper and styles, and `DocumentSheet` lays out the body
 * from letterhead to footer. The template's class decides between the ledger and the executive
 * table, and the presence of terms decides where the footer goes.
 */
import { SafeHtml } from '#ui/display/safe-html.tsx';
import { resolveTemplateClass } from '../templates/design-library.ts';
import { customerFacingNotes, resolveDocumentTermsText, resolveModelPaymentDetails } from '../text/closing-texts.ts';
import { Card, DetailSections, OpeningCards, RowsCard } from './cards.tsx';
import { ledgerPrintMetaRows } from './ledger-meta-rows.ts';
import { documentTitle, Letterhead } from './letterhead.tsx';
import { LineTable } from './line-table.tsx';
import type { PrintJob } from './print-job.ts';
import { renderPrintPage } from './print-page.tsx';
import { FooterAssets } from './signatures.tsx';
import blockStyles from './blocks.css?inline';
import designStyles from './designs.css?inline';

/** An id may name several families; the look is that of the first one here. */
const LOOKS = ['ledger', 'executive', 'minimal', 'compact', 'classic'];

function TextCard({ kind = 'notes', title, text }: { kind?: string; title: string; text: string }) {
  // Callers may pass empty text unchecked; it leaves no card.
  if (!text) return null;
  return (
    <Card kind={kind} title={title}>
      <div class="doc-note-text">{text}</div>
    </Card>
  );
}

function Notes({ model, context, template }: PrintJob) {
  // Payment details are handed on as HTML, while notes and notice are drawn as plain text.
  const payment = template.includePaymentDetails ? resolveModelPaymentDetails(model, context.profile) : '';
  const notes = customerFacingNotes(model.notes);
  const notice = model.notice?.trim() ?? '';
  // Without this a document with none of the three would keep an empty grid.
  if (!payment && !notes && !notice) return null;
  return (
    <div class="doc-notes-grid">
      {payment && (
        <Card kind="notes" title={model.paymentTitle || 'Payment Details'}>
          <SafeHtml class="doc-note-text" html={payment} />
        </Card>
      )}
      <TextCard title={model.notesTitle || 'Notes'} text={notes} />
      <TextCard title={model.noticeTitle || 'Notice'} text={notice} />
    </div>
  );
}

function DocumentSheet(job: PrintJob) {
  const { model, context, template } = job;
  const classes = resolveTemplateClass(template.template);
  // The order of `LOOKS` decides, not the order within the id: 'classic-minimal' gives 'minimal'
  // if the classes name no earlier look. An id that names none is 'modern'.
  const look = LOOKS.find((name) => `${classes} ${template.template}`.includes(name)) ?? 'modern';
  // Goes by the class alone, so an id that merely contains 'ledger' can change the look without
  // changing the rows or the table.
  const isLedger = classes.includes('tpl-ledger');
  // A ledger ignores the model's own rows. Other layouts fall back to the ledger rows only when
  // the model has none set; an empty list counts as set and leaves out the details card.
  const metaRows = isLedger || !model.metaRows ? ledgerPrintMetaRows(model) : model.metaRows;
  // The template's text comes first and the document's own on the next line; an empty one leaves
  // no blank line.
  const footer = [template.footerText, model.footerText].filter(Boolean).join('\n');
  const terms = resolveDocumentTermsText(model, context.settings);
  const closing = (
    <div class="doc-closing">
      <Notes {...job} />
      <RowsCard kind="summary" title={model.summaryTitle || 'Summary'} rows={model.summaryRows ?? []} />
    </div>
  );
  // Placed exactly once: inside the line table when there are no terms, otherwise after them, so
  // that it still closes the document.
  const foot = (
    <>
      <FooterAssets {...job} />
      {footer && <footer class="doc-footer">{footer}</footer>}
    </>
  );

  // The letterhead is told to state the status only when no detail row is labelled exactly
  // 'Status', which keeps it from being said twice.
  return (
    <article class={classes} data-design={look}>
      {model.watermark && (
        <div class="doc-watermark" aria-hidden="true">
          <span>{model.watermark}</span>
        </div>
      )}
      <Letterhead {...job} saysStatus={metaRows.every((row) => row.label !== 'Status')} />
      <OpeningCards model={model} metaRows={metaRows} />
      {model.subtitle && <p class="doc-subtitle">{model.subtitle}</p>}
      <DetailSections sections={model.detailSections} />
      <LineTable {...job} layout={isLedger ? 'ledger' : 'exec'}>
        {closing}
        {!terms && foot}
      </LineTable>
      <TextCard kind="terms" title="Terms & Conditions" text={terms} />
      {terms && foot}
    </article>
  );
}

/** The whole page of a document, in the executive or the ledger layout as its template says. */
export function buildPrintHtml(job: PrintJob): string {
  const { model, context, template } = job;
  // Design styles follow block styles, so at equal specificity a design's rule wins. The brand
  // colour applies only when the template's is null or undefined.
  return renderPrintPage({
    title: [documentTitle(job), model.referenceNumber].filter(Boolean).join(' '),
    accent: template.color ?? context.profile.brandColor,
    paperSize: template.paperSize,
    fontFamily: template.fontFamily,
    styles: blockStyles + designStyles,
    content: <DocumentSheet {...job} />,
  });
}
