/*
 * Fills the demo company's settings, payment gateway and delivery zones in its opening stage. It
 * goes through the HTTP API as a client would, so the routes' own checks apply to the demo data.
 */
import { randomUUID } from 'node:crypto';
import { defineDemo } from '#server/platform/demo.ts';

/**
 * Each row holds a name, its regions, a price and a delivery time, in the order in which the loop
 * below unpacks them.
 */
const ZONES = [
  ['Dar es Salaam', ['Ilala', 'Kinondoni', 'Temeke', 'Ubungo'], 10_000, 'Same day'],
  ['Northern Zone', ['Arusha', 'Kilimanjaro', 'Tanga'], 35_000, '2-3 days'],
  ['Lake Zone', ['Mwanza', 'Geita', 'Kagera'], 60_000, '3-5 days'],
] as const;

export const settingsDemo = defineDemo({
  name: 'settings',
  stage: 'opening',
  async fill({ api }) {
    await api.patch('/api/tenants/settings', {
      legalName: 'Kilimanjaro Hardware Limited',
      businessType: 'Private limited company',
      directors: 'Neema Mushi, Elias Mushi',
      nssfEmployerCode: '1048276',
      brn: '137-204-881',
      website: 'www.kilimanjarohardware.test',
      'ec-store-name': 'Kilimanjaro Hardware Online',
      'ec-store-email': 'shop@kilimanjarohardware.test',
      'ec-store-phone': '+255 754 100 200',
      'ec-store-description': 'Cement, steel, roofing and finishes, delivered to your site.',
      paymentDetails:
        '<div><strong>CRDB Bank</strong>, Tazara Branch</div><div>Account 0150 2468 1357 00</div><br><div><strong>M-Pesa</strong> Lipa Namba 5512340</div>',
      quoteTermsAndConditions: 'Prices include delivery within Dar es Salaam. Half is payable on order.',
    });
    const gateway = { provider: 'azampay', mode: 'sandbox' };
    // Random values fill the credentials, so no real ones stand in the source and each run gets
    // new ones.
    const credentials = { appName: 'Kilimanjaro Hardware', clientId: randomUUID(), clientSecret: randomUUID() };
    await api.post('/api/payments/gateways/credentials', { ...gateway, credentials });
    // Verification sends just the provider and mode, so the credentials must have been saved under
    // that pair first.
    await api.post('/api/payments/gateways/credentials/verify', gateway);
    for (const [name, regions, price, estimatedDays] of ZONES) {
      await api.post('/api/ecommerce/shipping-zones', {
        name,
        regions,
        rates: [{ methodName: 'Standard', price, estimatedDays }],
      });
    }
  },
});
