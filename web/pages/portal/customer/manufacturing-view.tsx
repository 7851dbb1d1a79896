/*
 * Shows the customer's invoices, listed through the portal session, as plant invoices.
 */
import { PlantInvoices } from '#features/plant-invoices.tsx';
import { portal } from './session/visit.ts';

export function View() {
  return <PlantInvoices invoices={portal.useList('GET /portals/customer/invoices', 'invoices?')} />;
}
