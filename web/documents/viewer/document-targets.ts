import { looksLikePdf, PDF_VIEWER_PATH } from '../output/addresses.ts';

const DOCUMENT_PATHS = [PDF_VIEWER_PATH, '/api/portals/customer/documents/', '/mf/client-portal/reports/'];

export function isBlank(address: string): boolean {
  return address === '' || address.toLowerCase() === 'about:blank';
}

export function isInMemory(address: string): boolean {
  return /^(?:blob|data):/i.test(address);
}

/** A document, as opposed to a checkout page, a map link or any other site. */
export function wantsOverlay(address: string): boolean {
  return (
    isBlank(address) ||
    isInMemory(address) ||
    looksLikePdf(address) ||
    DOCUMENT_PATHS.some((path) => address.includes(path))
  );
}
