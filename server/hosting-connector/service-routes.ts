/*
 * Serves the connector's routes for hosting services, their mailboxes and their domains, answering
 * from the sandbox's own stores. A request is checked against a valibot shape, the record is
 * looked up by the id in the path, a command is tested against refusals and the record's present
 * state, and only then is the store changed. Replies go through serviceReply and domainReply,
 * which turn the records into the billing system's field names. Changes to price or package also
 * name the unpaid invoices that still bill the service, so the caller can deal with them.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, documentDay, longText, optionalText, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { hasStatus } from '#contract/hosting/billing.ts';
import { sumBy } from '#contract/money.ts';
import { newPassword } from '#server/auth/passwords.ts';
import { mailPeople, mailPortal } from '#server/mail/mail-people.ts';
import { savePassword } from '#server/mail/seats.ts';
import { hostInvoices, installedHook } from '#server/outside/hosting/invoices.ts';
import { bytesUsedBy } from '#server/outside/hosting/letters.ts';
import { hostMailboxes, setTruePassword } from '#server/outside/hosting/mailboxes.ts';
import { extendDomain, quotePackage, raiseUpgrade } from '#server/outside/hosting/orders.ts';
import { findProduct, REGISTRAR, requireDomainName } from '#server/outside/hosting/products.ts';
import {
  hostedDomains,
  type HostedService,
  hostedServices,
  hostingClients,
  obeyRefusals,
  refuseAction,
} from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { passwordInput } from './client-routes.ts';
import { idInput, serveConnected } from './connection.ts';
import { domainReply, serviceReply } from './replies.ts';

export const BYTES_PER_MB = 1_048_576;

/**
 * What each command may start from and what it leads to. The `from` words are lower case and go to
 * hasStatus, while `to` is stored exactly as written. A command without `to` leaves the status as
 * it is.
 */
const MODULE_COMMANDS: Partial<Record<string, { apiAction: string; from: string[]; to?: string }>> = {
  create: { apiAction: 'ModuleCreate', from: ['pending', 'active', 'terminated'], to: 'Active' },
  suspend: { apiAction: 'ModuleSuspend', from: ['active'], to: 'Suspended' },
  unsuspend: { apiAction: 'ModuleUnsuspend', from: ['suspended'], to: 'Active' },
  terminate: { apiAction: 'ModuleTerminate', from: ['active', 'suspended'], to: 'Terminated' },
  changepassword: { apiAction: 'ModuleChangePw', from: ['active', 'suspended'] },
};

/**
 * Shared by the details route and the billing route, so a field added here is accepted and stored
 * by both.
 */
const billingFields = { recurringAmount: amount, billingCycle: shortText, nextDueDate: documentDay };
const sharedFields = { status: shortText, paymentMethod: shortText, notes: longText };
/**
 * Every field is optional, and apart from `domain` what passes is spread straight into the record.
 * A key added here must therefore be a field of the stored service.
 */
const serviceInput = v.partial(
  v.object({
    ...billingFields,
    ...sharedFields,
    domain: shortText,
    username: shortText,
    firstPaymentAmount: amount,
    terminationDate: documentDay,
  }),
);
/**
 * The body goes to the store unchanged, so these keys must match the stored domain's. The
 * registration period runs from 1 to 10.
 */
const domainInput = v.partial(
  v.object({
    ...sharedFields,
    registrar: shortText,
    expiryDate: documentDay,
    nextDueDate: documentDay,
    recurringAmount: amount,
    registrationPeriod: wholeNumber(1, 10),
    ns1: shortText,
    ns2: shortText,
    ns3: shortText,
    ns4: shortText,
    dnsManagement: v.boolean(),
    emailForwarding: v.boolean(),
    idProtection: v.boolean(),
    doNotRenew: v.boolean(),
  }),
);
/**
 * `newPassword` is optional here because only changepassword needs it; runModuleCommand refuses
 * that command without one.
 */
const commandInput = v.object({
  action: shortText,
  suspendReason: optionalText,
  newPassword: v.optional(passwordInput),
});
const quoteInput = v.object({ newProductId: idInput, newBillingCycle: optionalText });
const packageInput = v.object({
  ...quoteInput.entries,
  mode: v.picklist(['prorata_now', 'at_renewal']),
  pushToModule: v.optional(v.boolean()),
  newRecurringAmount: v.optional(amount),
});

const serviceIn = (context: TenantContext & { params: { serviceId: string } }) =>
  hostedServices.get(context, context.params.serviceId);

/**
 * A service without a sealed password gives back that empty value, and nothing is opened.
 */
export const panelPassword = ({ secrets }: TenantContext, { sealedPassword }: HostedService) =>
  sealedPassword && secrets.open(sealedPassword);

/**
 * Both sizes are in bytes, though the quota is kept in MB: a quota of 250 goes out as 250 ×
 * 1,048,576 = 262,144,000.
 */
const mailboxesOf = (context: TenantContext, { serviceId }: HostedService) =>
  hostMailboxes.list(context, { serviceId }).map(({ address, quotaMb }) => ({
    email: address,
    diskUsed: bytesUsedBy(context, address),
    diskQuota: quotaMb * BYTES_PER_MB,
  }));

/**
 * Adds what the record alone does not tell. Usage is summed over the mailboxes in bytes and
 * divided into MB, to match the limit's unit: two mailboxes of 786,432 bytes each give 1.5. The
 * limit is undefined when the product is not found. The reply holds the password in plain text, so
 * use serviceReply where that is not wanted.
 */
function fullService(context: TenantContext, service: HostedService) {
  const diskusage = sumBy(mailboxesOf(context, service), ({ diskUsed }) => diskUsed) / BYTES_PER_MB;
  return {
    ...serviceReply(service),
    password: panelPassword(context, service),
    diskusage,
    disklimit: findProduct(service.productId)?.diskMb,
  };
}

/**
 * One line for the service is enough to list an invoice, even if its other lines bill something
 * else.
 */
const unpaidInvoiceIds = (context: TenantContext, { clientId, serviceId }: HostedService) =>
  hostInvoices
    .list(context, { clientId, status: 'Unpaid' })
    .filter(({ lines }) => lines.some((line) => line.serviceId === serviceId))
    .map(({ invoiceId }) => invoiceId);

/**
 * Runs one command in a fixed order: the command must exist, then refusals are obeyed, then the
 * present status must allow it, and only then is anything stored. The answer differs by command: a
 * password change tells how it was pushed, the others tell the new status.
 */
export function runModuleCommand(
  context: TenantContext,
  service: HostedService,
  input: v.InferOutput<typeof commandInput>,
) {
  const { serviceId } = service;
  const {
    apiAction,
    from,
    to: status = service.status,
  } = MODULE_COMMANDS[input.action] ??
  refuseAction('ModuleCustom', ['The module has no such command.', 'Moduli haina amri hiyo.']);
  obeyRefusals(context, apiAction, serviceId);
  // For example, unsuspend is refused on an active service, since it starts only from suspended,
  // while create is allowed on one that is active already.
  if (!hasStatus(service, ...from))
    refuseAction(apiAction, [
      `The service is ${service.status.toLowerCase()}.`,
      `Hali ya huduma ni "${statusInSwahili(service.status)}".`,
    ]);
  // Returns before the status update and the hook report below, so a password change touches only
  // the sealed password. It is sealed before it is stored, and panelPassword opens it again.
  if (input.action === 'changepassword') {
    const password =
      input.newPassword ?? refuseAction(apiAction, ['A new password is required.', 'Nenosiri jipya linahitajika.']);
    hostedServices.update(context, serviceId, { sealedPassword: context.secrets.seal(password) });
    return { pushedVia: apiAction };
  }
  // The record gets the bare status, because later commands compare against it. Only the hook
  // hears the reason, as in 'Suspended: unpaid'.
  hostedServices.update(context, serviceId, { status });
  installedHook.report(context, `After${apiAction}`, {
    serviceId,
    status: input.suspendReason ? `${status}: ${input.suspendReason}` : status,
  });
  return { statusAfter: status };
}

const changePackage = serveConnected(
  'POST /whmcs-connector/services/:serviceId/package',
  { body: packageInput },
  (context) => {
    const service = serviceIn(context);
    const { mode, pushToModule, newRecurringAmount: chosenAmount } = context.body;
    // Collected before raiseUpgrade can add an invoice, so the new upgrade invoice is not counted
    // among the stale ones.
    const common = { mode, staleUnpaidInvoiceIds: unpaidInvoiceIds(context, service) };
    // Here the change waits on an invoice: this branch answers with its number and total and does
    // not itself update the service. The other mode writes the new package to the record at once.
    if (mode === 'prorata_now') {
      const { invoiceId, total } = raiseUpgrade(context, service, context.body);
      return { ...common, invoiceId, amountDueNow: total, currentProductName: service.name };
    }
    const { offer } = quotePackage(context, service, context.body);
    // A chosen amount of 0 is kept, since `??` passes over only a missing one. It is written after
    // the offer is spread, so it wins over the offer's own amount.
    const recurringAmount = chosenAmount ?? offer.recurringAmount;
    hostedServices.update(context, service.serviceId, { ...offer, recurringAmount });
    return {
      ...common,
      newProductId: offer.productId,
      newRecurringAmount: recurringAmount,
      effectiveFrom: service.nextDueDate,
      moduleChanged: pushToModule,
    };
  },
);

const resetMailbox = serveConnected(
  'POST /whmcs-connector/services/:serviceId/mailboxes/password',
  { body: v.object({ email: shortText, newPassword }) },
  (context) => {
    // Matched on both address and service, so a mailbox that belongs to another service is
    // reported as missing.
    const { address } =
      hostMailboxes.findBy(context, { address: context.body.email, serviceId: context.params.serviceId }) ??
      refuseAsMissing('mailbox');
    // The password is kept in two places, the host's mailbox and the mail portal's seat. Both must
    // change together, or the two would disagree.
    setTruePassword(context, address, context.body.newPassword);
    savePassword(context, address, context.body.newPassword);
    // Whoever used the mailbox until now is signed out of the portal, so sessions opened under the
    // old password end. An address without such a person is simply skipped.
    const formerUser = mailPeople.findBy(context, { email: address, role: 'user' });
    if (formerUser) mailPortal.signOutEverywhere(context, formerUser.personId);
    return { email: address };
  },
);

const domainCommand = serveConnected(
  'POST /whmcs-connector/domains/:domainId/command',
  { body: v.object({ command: shortText }) },
  (context) => {
    const { domainId, domain, clientId, registrar, expiryDate } = hostedDomains.get(context, context.params.domainId);
    const { command } = context.body;
    // Any word other than register or renew is handled as a request for the transfer code.
    const apiAction = { register: 'DomainRegister', renew: 'DomainRenew' }[command] ?? 'DomainRequestEPP';
    obeyRefusals(context, apiAction, domainId);
    // An expiry date is what marks a domain as registered. Register needs it absent and the other
    // commands need it present, so the two sides being equal means refusal: register with a date
    // is true and true, renew without one is false and false.
    if ((command === 'register') === Boolean(expiryDate))
      refuseAction(
        apiAction,
        expiryDate
          ? ['The domain is registered already.', 'Kikoa kimeshasajiliwa.']
          : ['The domain is not registered yet.', 'Kikoa bado hakijasajiliwa.'],
      );
    // Registering and renewing both go through extendDomain. The registrar is named in the reply
    // only if the domain had none when it was read above.
    if (apiAction !== 'DomainRequestEPP') {
      extendDomain(context, domainId);
      return { registrarAssigned: registrar ? undefined : REGISTRAR.slug };
    }
    // The code goes to the client's email address alone; the reply to the caller stays empty.
    context.outbox.send({
      channel: 'email',
      to: hostingClients.get(context, clientId).email,
      subject: inBoth([`Transfer code for ${domain}`, `Namba ya EPP ya ${domain}`]),
      text: inBoth([`Your EPP code is SANDBOX-${domainId}.`, `Namba yako ya EPP ni SANDBOX-${domainId}.`]),
    });
    return {};
  },
);

export const serviceRoutes = [
  serveConnected('GET /whmcs-connector/services/:serviceId', (context) => ({
    service: fullService(context, serviceIn(context)),
  })),

  serveConnected('POST /whmcs-connector/services/:serviceId/details', { body: serviceInput }, (context) => {
    const { serviceId, domains } = serviceIn(context);
    const { domain, ...changes } = context.body;
    // Three cases: a missing `domain` keeps the main one, an empty string drops it, and any other
    // text must pass requireDomainName. Only the first entry is replaced, so 'c.test' sent for
    // ['a.test', 'b.test'] gives ['c.test', 'b.test'].
    const main = domain === undefined ? domains[0] : domain && requireDomainName(domain, 'UpdateClientProduct');
    const service = hostedServices.update(context, serviceId, {
      ...changes,
      domains: [...(main ? [main] : []), ...domains.slice(1)],
    });
    return {
      whmcsServiceId: serviceId,
      updatedFields: Object.keys(context.body),
      service: fullService(context, service),
    };
  }),

  serveConnected('POST /whmcs-connector/services/:serviceId/action', { body: commandInput }, (context) =>
    runModuleCommand(context, serviceIn(context), context.body),
  ),

  serveConnected(
    'POST /whmcs-connector/services/:serviceId/billing',
    { body: v.partial(v.object(billingFields)) },
    (context) => {
      const service = hostedServices.update(context, context.params.serviceId, context.body);
      // Tested by key and not by value, so an amount of 0 still lists the invoices. A change of
      // cycle or due date alone lists none.
      return {
        updatedFields: Object.keys(context.body),
        staleUnpaidInvoiceIds: 'recurringAmount' in context.body ? unpaidInvoiceIds(context, service) : [],
      };
    },
  ),

  serveConnected('POST /whmcs-connector/services/:serviceId/package/quote', { body: quoteInput }, (context) =>
    quotePackage(context, serviceIn(context), context.body),
  ),
  changePackage,

  serveConnected('GET /whmcs-connector/services/:serviceId/mailboxes', (context) => {
    const service = serviceIn(context);
    return { mailboxes: mailboxesOf(context, service), cpanelUser: service.username };
  }),
  resetMailbox,

  serveConnected('GET /whmcs-connector/registrars', () => ({ registrars: [REGISTRAR], source: 'api' })),
  serveConnected('GET /whmcs-connector/domains/:domainId', (context) => ({
    domain: domainReply(hostedDomains.get(context, context.params.domainId)),
  })),
  serveConnected('POST /whmcs-connector/domains/:domainId/details', { body: domainInput }, (context) => {
    const domain = hostedDomains.update(context, context.params.domainId, context.body);
    return { whmcsDomainId: domain.domainId, updatedFields: Object.keys(context.body), domain: domainReply(domain) };
  }),
  domainCommand,
];
