/** The hosting-billing connector tags the notes of the invoices that it mirrors with their id over there. */
const MIRROR_TAG = /\[WHMCS-([^\]]+)\]/i;

export const hostingInvoiceIdOf = ({ notes = '' }: { notes?: string }) => MIRROR_TAG.exec(notes)?.[1] ?? '';
