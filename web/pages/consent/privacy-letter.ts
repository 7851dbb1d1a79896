/*
 * Turns a filled-in privacy request into a letter and opens it through a link. `openLetter` has
 * `buildConsentPayload` write the subject and body, then packs both into a single address for the
 * chosen channel.
 */
import { deployment } from '#core/deployment.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';

interface PrivacyRequest {
  name: string;
  organisation: string;
  email: string;
  phone: string;
  role: string;
  type: string;
  details: string;
  contact: string;
  reference: string;
}

interface Letter {
  subject: string;
  body: string;
}

/** In English whatever the page's language: it is read by the privacy contact. */
function buildConsentPayload(request: PrivacyRequest): Letter {
  // An optional answer that is empty or holds only spaces becomes a dash, so no label is left
  // without a value.
  const orDash = (text: string) => text.trim() || '-';
  const lines = [
    'Privacy & Consent Request',
    '',
    `Full name: ${request.name.trim()}`,
    `Organisation/Tenant: ${orDash(request.organisation)}`,
    `Email: ${orDash(request.email)}`,
    `Phone: ${orDash(request.phone)}`,
    `Role: ${request.role}`,
    `Request type: ${request.type}`,
    `Preferred contact: ${request.contact}`,
    `Reference/Account ID: ${orDash(request.reference)}`,
    '',
    'Details:',
    request.details.trim(),
    '',
    'I confirm the information provided is accurate and I understand verification may be requested.',
  ];
  return { subject: `Vexla Privacy Request — ${request.type}`, body: lines.join('\n') };
}

/** Opens it in the person's own mail program or WhatsApp, to be sent from there. */
export function openLetter(request: PrivacyRequest, byWhatsApp: boolean): void {
  const { subject, body } = buildConsentPayload(request);
  // Encoding keeps line breaks and signs such as `&` inside the text; a bare `&` in the details
  // would end the body of the mail link. The WhatsApp link takes a single text, so the subject
  // becomes its first line.
  openExternal(
    byWhatsApp
      ? `https://wa.me/${deployment.privacyWhatsApp}?text=${encodeURIComponent(`${subject}\n\n${body}`)}`
      : `mailto:${deployment.privacyEmail}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`,
  );
}
