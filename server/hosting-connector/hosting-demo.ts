/*
 * Fills a demo company with hosting clients, their orders and invoices, a sandbox connection and
 * two moves from an old host. One table describes the clients, and each row is played through the
 * same order, payment and acceptance calls under a clock set back to its age. The sequence
 * matters: the company's own account comes first, then the older clients, the connection, the
 * recent clients and a sync, and last the moves, whose domains belong to clients of the table.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { everydayLetters } from '#server/mail/demo-letters.ts';
import { mailDemo } from '#server/mail/mail-demo.ts';
import { payInvoice, raiseInvoice } from '#server/outside/hosting/invoices.ts';
import { addOldAccount } from '#server/outside/hosting/old-hosts.ts';
import { acceptOrder, placeOrder } from '#server/outside/hosting/orders.ts';
import { DOMAIN_PRICE, PRODUCTS, REGISTRAR, STARTER_HOSTING } from '#server/outside/hosting/products.ts';
import { addHostingClient, hostedDomains, hostedServices, hostingClients } from '#server/outside/hosting/provider.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { teamDemo } from '#server/team/team-demo.ts';
import { tenantLinks } from '#server/web-hosting/tenant-links.ts';
import { CONNECTOR_API, connectToSandbox, emailJobOf } from './sandbox-set-up.ts';

/**
 * The last required place decides how far the order goes: 'paid' has its invoice paid and its
 * order accepted, 'owing' is accepted without payment, and 'pending' gets neither.
 */
type DemoClient = [
  name: string,
  company: string,
  domain: string,
  city: string,
  productId: string,
  daysAgo: number,
  stands: 'paid' | 'owing' | 'pending',
  currency?: string,
];

/**
 * A row's position gives its phone and tin their last two digits: the first row gets 10 and the
 * twelfth 21. Inserting a row higher up therefore changes the numbers of those below it. Two of
 * these domains are named again in the old-host moves and must be renamed in both places.
 */
const CLIENTS: DemoClient[] = [
  ['Rehema Kimaro', 'Meru View Lodge', 'meruviewlodge.test', 'Arusha', '2', 356, 'paid'],
  ['Hamisi Mfinanga', 'Tanga Sisal Traders', 'tangasisal.test', 'Tanga', '1', 342, 'paid'],
  ['Grace Mwakyusa', 'Mbeya Highlands School', 'mbeyahighlands.test', 'Mbeya', '3', 270, 'paid'],
  ['Salum Khamis', 'Stone Town Spice Tours', 'spicetours.test', 'Zanzibar', '2', 205, 'paid', 'USD'],
  ['Baraka Ngowi', 'Ngowi Auto Spares', 'ngowispares.test', 'Moshi', '1', 160, 'owing'],
  ['Zuhura Said', 'Pwani Fresh Fish', 'pwanifish.test', 'Bagamoyo', '2', 130, 'paid'],
  ['Emmanuel Shirima', 'Shirima & Co Advocates', 'shirimalaw.test', 'Dodoma', '3', 95, 'paid'],
  ['Mwajuma Ally', 'Upendo Tailors', 'upendotailors.test', 'Morogoro', '1', 75, 'owing'],
  ['Peter Magesa', 'Victoria Cargo', 'victoriacargo.test', 'Mwanza', '4', 48, 'paid'],
  ['Anna Lyimo', 'Tarangire Trails', 'tarangiretrails.test', 'Arusha', '2', 24, 'owing', 'USD'],
  ['Yusuf Mollel', 'Baobab Pharmacy', 'baobabpharmacy.test', 'Dar es Salaam', '3', 0, 'paid'],
  ['Lucy Temba', 'Temba Bakery', 'tembabakery.test', 'Iringa', '1', 0, 'pending'],
];

const OLD_HOST = { username: 'olduser', password: 'old-host-demo' };

function addClient(
  context: TenantContext,
  [name, companyName, domainName, city, productId, , stands, currency]: DemoClient,
  index: number,
): void {
  // Two words of the name are kept, so a third one would be dropped from the last name.
  const [firstName = '', lastName] = name.split(' ');
  const { clientId } = addHostingClient(context, {
    name,
    firstName,
    lastName,
    companyName,
    city,
    currency,
    country: 'TZ',
    email: `${firstName.toLowerCase()}@home-${domainName}`,
    phoneNumber: `+2557543102${10 + index}`,
    tin: `1274508${10 + index}`,
    settings: { lateFees: true, overdueNotices: true, taxExempt: false },
  });
  // Placing the order also yields the invoice id that the payment below needs, so it comes before
  // both payment and acceptance.
  const { orderId, invoiceId } = placeOrder(context, {
    whmcsClientId: clientId,
    productId,
    domainName,
    domainType: 'register',
    paymentMethod: 'banktransfer',
  });
  if (stands === 'paid') payInvoice(context, invoiceId);
  if (stands !== 'pending') acceptOrder(context, orderId);
}

/** The company is also its own client, with the services that Mail shows. */
function billOwnAccount(context: TenantContext): void {
  // Takes the first client listed as the company itself. This has to run before the table's
  // clients are added, while none of them can stand first. With no client at all, nothing is
  // billed.
  const [own] = hostingClients.list(context);
  if (!own) return;
  const { clientId } = hostingClients.update(context, own.clientId, {
    firstName: 'Neema',
    lastName: 'Mushi',
    companyName: 'Kilimanjaro Hardware Ltd',
    phoneNumber: '+255754100200',
    country: 'TZ',
  });
  const since = addDays(today(), -219);
  for (const { serviceId, name } of hostedServices.list(context, { clientId })) {
    // The product is found by its name, as the service carries no other key used here. A service
    // whose name is not in the catalogue passes undefined for its product and amount.
    const product = PRODUCTS.find((candidate) => candidate.name === name);
    hostedServices.update(context, serviceId, {
      since,
      productId: product?.whmcsProductId,
      billingCycle: 'annually',
      recurringAmount: product?.pricingByCycle.annually,
    });
  }
  for (const { domainId } of hostedDomains.list(context, { clientId }))
    hostedDomains.update(context, domainId, { since, recurringAmount: DOMAIN_PRICE, registrar: REGISTRAR.slug });
  // This invoice is not paid here, so the company's own account shows something owing.
  raiseInvoice(context, {
    clientId,
    lines: [{ description: `${STARTER_HOSTING} - kiliroofing.test`, amount: 120_000 }],
  });
  tenantLinks.insert(context, { targetTenantId: context.tenantId, clientId });
}

export const hostingDemo = defineDemo({
  name: 'hosting',
  needs: [mailDemo, teamDemo],
  async fill(company) {
    const { context, api } = company;
    // Clients of earlier months come before the connection, as in real life, and so stay out of the books.
    const isRecent = (client: DemoClient) => client[5] < 30;
    // The clock is set back for the whole of addClient, which runs without awaiting, so what it
    // creates under that clock is dated in the past. A client of 48 days ago places, pays and
    // accepts on that day.
    const add = (client: DemoClient) =>
      asOf(new Date(Date.now() - client[5] * DAY_MS), () => addClient(context, client, CLIENTS.indexOf(client)));
    billOwnAccount(context);
    for (const client of CLIENTS) if (!isRecent(client)) add(client);
    // Must finish before the next loop starts. With the limit of 30 days, the rows of 24 and 0
    // days ago are added under a standing connection, and the row of 48 days ago is not.
    await connectToSandbox(company);
    for (const client of CLIENTS) if (isRecent(client)) add(client);
    await api.post(`${CONNECTOR_API}/sync`, {});

    const { userId } = members.findBy(context, { email: 'godfrey@demo.test' }) ?? {};
    await api.post('/api/web-hosting/access', { targetUserId: userId });

    const moved = { ...OLD_HOST, domain: 'victoriacargo.test' };
    const waiting = { ...OLD_HOST, domain: 'baobabpharmacy.test' };
    // Both accounts use one login and differ by domain. They are set up, with their letters,
    // before the jobs below that name them.
    addOldAccount(context, moved, { info: everydayLetters(14, 2), bookings: everydayLetters(8, 0) });
    addOldAccount(context, waiting, { info: everydayLetters(30, 3), orders: everydayLetters(20, 1) });
    await api.post(`${CONNECTOR_API}/migrations/jobs/email`, emailJobOf(moved, ['info', 'bookings']));
    await api.post(`${CONNECTOR_API}/migrations/jobs/hosting`, {
      label: 'Baobab Pharmacy website',
      source: { ...waiting, apiToken: '' },
      whmcsClientId: '',
      accounts: [{ user: waiting.username, destinationUser: 'baobab' }],
      options: { mode: 'copy_backup' },
    });
  },
});
