/*
 * Fills a demo company with a hosting client, two hosting services, their domains and mailboxes,
 * and the people who use them. The order matters: the client comes before its services, a service
 * before its mailboxes, and a mailbox before its letters, folder and signature. Due dates count
 * from today, so the demo does not age.
 */
import { randomBytes } from 'node:crypto';
import { addDays, today } from '#contract/calendar-day.ts';
import { deliverLetter } from '#server/outside/hosting/letters.ts';
import { addFolder, addHostMailbox, hostMailboxes } from '#server/outside/hosting/mailboxes.ts';
import { BUSINESS_HOSTING, STARTER_HOSTING } from '#server/outside/hosting/products.ts';
import { addHostedDomain, addHostedService, addHostingClient } from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { saveProfile } from './account-routes.ts';
import { everydayLetters, notableLetters } from './demo-letters.ts';
import { mailPeople, personFor } from './mail-people.ts';
import { savePassword } from './seats.ts';
import { signatures } from './writing/signature-routes.ts';
import { renderSignature } from './writing/signature-templates.ts';

/**
 * The hosting client and the mail person are both made from this email, which is how callersClient
 * matches one to the other.
 */
const ADMINISTRATOR = { email: 'owner@demo.test', name: 'Neema Mushi' };
const MAIN_MAILBOX = 'info@kilimanjarohardware.test';
const ACCOUNTS_MAILBOX = 'accounts@kilimanjarohardware.test';

interface DemoMailbox {
  address: string;
  /** A mailbox without one has never been connected. */
  senderName?: string;
  letters: number;
  /**
   * Handed to everydayLetters beside the total, of which it is a part: 2 of 96 in the main
   * mailbox.
   */
  unread: number;
}

const SERVICES: { name: string; domains: string[]; dueInDays: number; mailboxes: DemoMailbox[] }[] = [
  {
    name: BUSINESS_HOSTING,
    domains: ['kilimanjarohardware.test', 'kilihardware.test'],
    dueInDays: 146,
    mailboxes: [
      { address: MAIN_MAILBOX, senderName: 'Kilimanjaro Hardware', letters: 96, unread: 2 },
      { address: ACCOUNTS_MAILBOX, senderName: 'Kilimanjaro Accounts', letters: 12, unread: 2 },
      { address: 'neema@kilimanjarohardware.test', senderName: 'Neema Mushi', letters: 6, unread: 1 },
      { address: 'stores@kilimanjarohardware.test', letters: 3, unread: 3 },
    ],
  },
  {
    name: STARTER_HOSTING,
    domains: ['kiliroofing.test'],
    dueInDays: 24,
    mailboxes: [{ address: 'hello@kiliroofing.test', senderName: 'Kili Roofing', letters: 5, unread: 0 }],
  },
];

/**
 * Nine random bytes make a password of 12 characters. The same one goes to the host and to
 * savePassword, since a saved password that differs from the host's would not open the mailbox.
 */
function addMailbox(context: TenantContext, serviceId: string, { address, senderName, letters, unread }: DemoMailbox) {
  // The administrator can look a password up under Accounts.
  const password = randomBytes(9).toString('base64url');
  addHostMailbox(context, { address, serviceId, password, quotaMb: 1024 });
  for (const letter of everydayLetters(letters, unread)) deliverLetter(context, address, letter);
  // Leaves before a password is saved, so the mailbox has letters at the host but is not
  // connected. The stores mailbox takes this path.
  if (!senderName) return;
  savePassword(context, address, password);
  saveProfile(context, { emailAddress: address, senderName });
}

function addSignature(context: TenantContext, personId: string) {
  const fields = {
    fullName: ADMINISTRATOR.name,
    title: 'Managing Director',
    company: 'Kilimanjaro Hardware Ltd',
    phone: '+255 754 100 200',
    email: MAIN_MAILBOX,
  };
  const design = { kind: 'html', templateId: 'stripe', fields, html: '' } as const;
  const own = { personId, name: 'Neema at the shop', mailboxEmail: MAIN_MAILBOX, isDefault: true };
  // The design is rendered with empty html, and the result then replaces that field because it is
  // spread in first.
  signatures.insert(context, { ...design, ...own, html: renderSignature(design) });
}

export const mailDemo = defineDemo({
  name: 'mail',
  fill({ context }) {
    const { clientId } = addHostingClient(context, ADMINISTRATOR);
    for (const { name, domains, dueInDays, mailboxes } of SERVICES) {
      // The service and its domains share this date: 146 days from today for the first service, 24
      // for the second.
      const nextDueDate = addDays(today(), dueInDays);
      const { serviceId } = addHostedService(context, { clientId, name, domains, nextDueDate, status: 'Active' });
      for (const domain of domains)
        addHostedDomain(context, { clientId, domain, status: 'Active', expiryDate: nextDueDate });
      for (const mailbox of mailboxes) addMailbox(context, serviceId, mailbox);
    }
    // The loop above must have created the main mailbox by now, as it is fetched here by its
    // address.
    addFolder(context, hostMailboxes.get(context, MAIN_MAILBOX), 'Tenders');
    // Delivered after the everyday letters, so in a shared folder they take higher UIDs and list
    // first.
    for (const letter of notableLetters(MAIN_MAILBOX)) deliverLetter(context, MAIN_MAILBOX, letter);

    // Creates the administrator's mail person ahead of any sign-in, because the preferences and
    // the signature both need a personId.
    const { personId } = personFor(context, ADMINISTRATOR.email, 'admin');
    mailPeople.update(context, personId, { prefs: { defaultMailbox: MAIN_MAILBOX } });
    addSignature(context, personId);
    // Gives the accounts mailbox a person with the user role, who has no hosting client behind
    // them.
    personFor(context, ACCOUNTS_MAILBOX, 'user');
  },
});
