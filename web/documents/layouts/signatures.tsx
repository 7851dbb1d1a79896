/*
 * Draws the foot of a document: signature cards on one side and a QR code on the other, each under
 * the template's switches. buildSignatureCards decides which cards there are, SignatureCard draws
 * one, and FooterAssets joins them with the code. Picture addresses pass through safeImageUrl when
 * a card is drawn.
 */
import { documentLabel } from '#contract/documents/document-type.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { safeImageUrl } from '../letterhead/safe-image-url.ts';
import { buildDocumentQrPayload, buildDocumentQrUrl } from './document-qr.ts';
import type { PrintJob } from './print-job.ts';

const QR_SIZE = 176;

interface Signature {
  label?: string;
  hint?: string;
  name?: string;
  company?: string;
  imageUrl?: string;
  sealImageUrl?: string;
  placeholder?: string;
}

/** The artwork is a picture element, not a background, so that it prints with backgrounds switched off. */
export function SignatureCard({ label, hint, name, company, imageUrl, sealImageUrl, placeholder }: Signature) {
  // A refused address comes back empty, so the card falls back to the placeholder and takes no
  // has-image class.
  const signature = safeImageUrl(imageUrl);
  const seal = safeImageUrl(sealImageUrl);
  return (
    <div class={seal ? 'doc-signature-card has-seal' : 'doc-signature-card'}>
      <div class="doc-signature-title">{label || 'Signature'}</div>
      <div class={signature ? 'doc-signature-line has-image' : 'doc-signature-line'}>
        {signature ? <img src={signature} alt="Signature" /> : placeholder}
      </div>
      {seal && <img class="doc-signature-seal" src={seal} alt="Company seal" />}
      {name && <div class="doc-signature-name">{name}</div>}
      {company && <div class="doc-signature-company">{company}</div>}
      {hint && <div class="doc-signature-hint">{hint}</div>}
    </div>
  );
}

/** The company signs first, on a card of its own; the model's boxes stay blank for a pen. */
function buildSignatureCards({ model, template }: PrintJob): Signature[] {
  const blocks = model.signatureBlocks ?? [];
  const imageUrl = template.includeSignature ? template.signatureImageUrl : '';
  const sealImageUrl = template.includeSeal ? template.sealImageUrl : '';
  // With signatures switched on and no boxes in the model, a company card is added even without
  // artwork, to leave a line to sign on.
  const needsBlankCard = template.includeSignature && blocks.length === 0;
  // Nothing to show for the company, so the model's boxes stand alone, or there are no cards.
  if (!imageUrl && !sealImageUrl && !needsBlankCard) return blocks;

  // A card that is there just for the seal carries no signatory's name.
  const name = template.includeSignature ? template.signatureName : '';
  return [{ label: 'Authorised Signature', name, imageUrl, sealImageUrl }, ...blocks];
}

function DocumentQr({ model, context }: PrintJob) {
  // The link in the code is built on the public origin, not on the address of the page that prints
  // it.
  const payload = buildDocumentQrPayload(model, context.profile.companyName, publicOrigin());
  const label = documentLabel(model.documentType);
  return (
    <div class="doc-qr-box">
      <img class="doc-qr-image" src={buildDocumentQrUrl(payload, QR_SIZE)} alt={`${label} QR code`} />
      <div class="doc-qr-caption">Document QR</div>
    </div>
  );
}

export function FooterAssets(job: PrintJob) {
  const cards = buildSignatureCards(job);
  // With the code alone, the empty first block stays as a spacer; with neither cards nor code, no
  // footer is drawn.
  if (cards.length === 0 && !job.template.includeQr) return null;
  return (
    <div class="doc-footer-assets">
      <div class={cards.length > 0 ? 'doc-footer-signatures' : 'doc-footer-spacer'}>
        {cards.map((card) => (
          <SignatureCard key={card.label} {...card} />
        ))}
      </div>
      {job.template.includeQr && <DocumentQr {...job} />}
    </div>
  );
}
