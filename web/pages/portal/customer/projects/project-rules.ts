/*
 * Works out the project figures that the cards and drawers share, without requests or state of its
 * own.
 */
import type { PortalInvoice } from '#contract/customer-portal/invoice-requests.ts';
import type { Certificate, ClientProject, Deliverable, SitePhoto } from '#contract/customer-portal/mode-requests.ts';
import { clamp } from '#contract/numbers.ts';
import { balanceOf, cashPaidOn, isPayable } from '../invoices/invoice-figures.ts';

const BRAND_PICTURE = /\/assets\/vexla-logo|\/brand\/vexla|favicon|\/assets\/logo\.png/i;

/** No percentage means that nothing is planned, which is not 0. */
export function percentOfProject({ percentComplete }: ClientProject): number | undefined {
  // NaN, infinities and non-numbers give undefined. Others are limited before rounding, so 104.2
  // becomes 100.
  return typeof percentComplete === 'number' && Number.isFinite(percentComplete)
    ? Math.round(clamp(percentComplete, 0, 100))
    : undefined;
}

export const isDelivered = ({ percentDelivered }: Deliverable) => (percentDelivered ?? 0) >= 100;

function photoAddress(photo: SitePhoto): string {
  const given =
    typeof photo === 'string' ? photo : photo.url || photo.fileUrl || photo.src || photo.href || photo.photoUrl || '';
  // A bare path is taken to lie under the API: files/a.jpg becomes /api/files/a.jpg. An empty
  // address stays empty for photosOf to drop.
  return !given || /^(https?:|data:|blob:|\/)/.test(given) ? given : `/api/${given}`;
}

export const photosOf = ({ photos = [] }: ClientProject) =>
  photos.map(photoAddress).filter((address) => address && !BRAND_PICTURE.test(address));

export function invoiceOfCertificate({ invoiceId, invoiceReference }: Certificate, invoices: PortalInvoice[]) {
  // An id decides alone, even if the reference would match another invoice. The check on
  // invoiceReference stops a certificate with neither from matching an invoice that lacks a
  // number.
  return invoices.find((invoice) =>
    invoiceId
      ? invoice.invoiceId === invoiceId
      : invoiceReference && [invoice.invoiceNumber, invoice.referenceNumber].includes(invoiceReference),
  );
}

/** 1,700,000 net, of which 500,000 has been paid on its invoice, leaves 1,200,000. */
export function unpaidNet({ netPayable = 0 }: Certificate, invoice: PortalInvoice): number {
  // Never more than the invoice's balance: 1,200,000 left of the net against a balance of 900,000
  // gives 900,000.
  return isPayable(invoice) ? clamp(netPayable - cashPaidOn(invoice), 0, balanceOf(invoice)) : 0;
}
