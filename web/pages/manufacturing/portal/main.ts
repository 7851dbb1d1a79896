/*
 * Starts the public page with the customer's documents as its content.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { DocumentsPage } from './documents-page.tsx';

startPublicPage(DocumentsPage);
