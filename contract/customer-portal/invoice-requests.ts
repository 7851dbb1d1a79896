export interface PortalInvoice {
  invoiceId: string;
  invoiceNumber?: string;
  status?: string;
  balanceAmount?: number;
  currencyCode?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /portals/customer/invoices': { query: { sessionId: string }; reply: { invoices: PortalInvoice[] } };
  }
}
