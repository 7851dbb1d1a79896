import type { OfTenant } from '#contract/requests.ts';

interface Connection {
  status?: string;
  phoneNumber?: string;
  phoneNumberId?: string;
  maskedPhoneNumber?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /whatsapp/settings': { query: OfTenant; reply: { activeProvider?: string; connections?: Connection[] } };
  }
}
