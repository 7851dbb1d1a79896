/*
 * Sets up the shared document list for the single type 'invoice'.
 */
import { listOfDocuments } from '../documents/listed-documents.ts';

export const listedInvoices = listOfDocuments(['invoice']);
