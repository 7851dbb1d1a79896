export interface PrivacyRequest {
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
export function buildConsentPayload(request: PrivacyRequest): Letter {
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

export function mailLink(address: string, { subject, body }: Letter): string {
  return `mailto:${address}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}

export function whatsAppLink(number: string, { subject, body }: Letter): string {
  return `https://wa.me/${number}?text=${encodeURIComponent(`${subject}\n\n${body}`)}`;
}
