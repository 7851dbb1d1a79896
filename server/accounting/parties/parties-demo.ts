/*
 * Fills a demo company with customers and suppliers, posting them one after another through the
 * same API that staff use. Each short row is widened by `partyOf`, which works out e-mail, phone
 * and tax number from the name and the row's place, so every run gives the same data. At the end
 * wholesale pricing is switched on for the catalogue.
 */
import type { Customer } from '#contract/accounting/party.ts';
import { DEFAULT_CATALOG_SETTINGS } from '#contract/inventory/catalog.ts';
import { defineDemo } from '#server/platform/demo.ts';

/**
 * A private person is written by giving the same name twice, as party and as contact.
 */
type Party = [displayName: string, contactPerson: string, address: string, city: string];

const CUSTOMERS: Party[] = [
  ['Mwakalinga Builders Ltd', 'Joseph Mwakalinga', 'Plot 52, Mbezi Beach', 'Dar es Salaam'],
  ['Bahari Estates Ltd', 'Zainab Khamis', 'Haile Selassie Road, Masaki', 'Dar es Salaam'],
  ['Tegeta Hardware', 'Omari Kisesa', 'Bagamoyo Road, Tegeta', 'Dar es Salaam'],
  ['Uhuru Secondary School', 'Mwalimu Grace Lyimo', 'P.O. Box 4410, Kibaha', 'Pwani'],
  ['Meru View Lodge', 'Elias Pallangyo', 'Usa River', 'Arusha'],
  ['Shirima & Sons Contractors', 'Deogratius Shirima', 'Njiro Road', 'Arusha'],
  ['Rehema Mfinanga', 'Rehema Mfinanga', 'Kigamboni, Mji Mwema', 'Dar es Salaam'],
  ['Pwani Water Works Ltd', 'Hamisi Ngonyani', 'Mandela Road, Tabata', 'Dar es Salaam'],
  ['Upendo Health Centre', 'Dkt. Anna Massawe', 'Kimara Korogwe', 'Dar es Salaam'],
  ['Baraka Mollel', 'Baraka Mollel', 'Sakina', 'Arusha'],
];

const SUPPLIERS: Party[] = [
  ['Wazo Cement Distributors', 'Salum Mbwana', 'Wazo Hill', 'Dar es Salaam'],
  ['Mkuranga Steel Mills Ltd', 'Rajesh Patel', 'Kilwa Road, Mkuranga', 'Pwani'],
  ['Mabati Bora Ltd', 'Esther Kweka', 'Chang’ombe Industrial Area', 'Dar es Salaam'],
  ['Rangi Safi Paints', 'Yusuf Abdallah', 'Mikocheni Light Industries', 'Dar es Salaam'],
  ['Kariakoo Electrical Supplies', 'Fatma Said', 'Msimbazi Street', 'Dar es Salaam'],
  ['Safari Haulage Ltd', 'Peter Laizer', 'Unga Limited', 'Arusha'],
  ['Bandari Building Supplies Ltd', 'Mwanaidi Juma', 'Kurasini', 'Dar es Salaam'],
];

/**
 * Numbers grow with the place and must keep three digits in each group. The last supplier has
 * place 18, which gives the phone number +255 754 436 678 and the tax number 138-642-349.
 */
function partyOf([displayName, contactPerson, address, city]: Party, place: number) {
  const isCompany = displayName !== contactPerson;
  // Takes the first two runs of plain letters: "Shirima & Sons Contractors" becomes `shirimasons`.
  // The `.test` ending is reserved, so no mail reaches a real mailbox.
  const domain = displayName
    .toLowerCase()
    .match(/[a-z]+/g)
    ?.slice(0, 2)
    .join('');
  return {
    displayName,
    contactPerson,
    address,
    city,
    country: 'Tanzania',
    email: `${isCompany ? 'accounts' : 'me'}@${domain}.test`,
    phone: `+255 754 ${310 + place * 7} ${120 + place * 31}`,
    ...(isCompany && { companyName: displayName, tin: `1${20 + place}-${408 + place * 13}-${655 - place * 17}` }),
  };
}

export const partiesDemo = defineDemo({
  name: 'customers-and-suppliers',
  async fill({ api }) {
    for (const [place, party] of CUSTOMERS.entries()) {
      const customer = await api.post<Customer>('/api/accounting/customers', partyOf(party, place));
      // Posts the saved customer, which carries its id by now, rather than the row.
      if (customer.displayName === 'Tegeta Hardware') await api.post('/api/inventory/wholesale/customers', customer);
    }
    // Customers use places 0 to 9, so starting at 12 keeps suppliers from sharing their phone or
    // tax numbers.
    for (const [place, party] of SUPPLIERS.entries())
      await api.post('/api/accounting/vendors', partyOf(party, place + 12));
    await api.put('/api/inventory/catalog-settings', { ...DEFAULT_CATALOG_SETTINGS, wholesalePricing: true });
  },
});
