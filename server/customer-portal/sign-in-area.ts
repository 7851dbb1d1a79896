/*
 * Lets customers into the portal by a code sent to their phone or e-mail, or by exchanging a link
 * token, and lets them move between companies afterwards. Each way in is turned into an Entrance,
 * which personOf resolves against the books and openSession turns into a session. A code must be
 * asked for before it is verified, and both steps work out the company in the same way so that
 * they meet at the same stored code. Refusals end a request before the steps that follow them.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { STAFF_VIEW } from '#contract/customer-portal/session-requests.ts';
import { optionalText, shortText } from '#contract/field-shapes.ts';
import { contactKey } from '#server/accounting/parties/party-books.ts';
import { meetCode, openCode } from '#server/auth/sent-codes.ts';
import { sendSmsCode } from '#server/messaging/text-messages.ts';
import { defineArea } from '#server/platform/area.ts';
import { companies } from '#server/platform/company/members.ts';
import { findGrant, hashOf, revokeToken, type TokenGrant, tokenGrants } from '#server/platform/company/tokens.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { customerPortal, describeSession, type Entrance, openSession, personAt, personOf } from './visitors.ts';

const LINK = 'customer-portal-link';
/**
 * Exported so that whoever issues the switch token uses the same kind that the switch route looks
 * for.
 */
export const SWITCH_TOKEN = 'customer-portal-switch';

/** The companies that know this phone or e-mail. */
export function providersOf(services: Services, contact: string) {
  // Runs personOf inside each company in turn, and a company counts as a provider when a name
  // comes out. The work therefore grows with the number of companies and the size of their books.
  return companies
    .acrossTenants(services, {})
    .filter(({ tenantId }) => personOf(forTenant(services, tenantId), { contact }).name);
}

const signInInput = v.object({ identifier: shortText, tenantId: optionalText });

/**
 * Shared by the request and the verify step. It reduces the identifier to a contact key, takes the
 * company asked for if that one knows the contact, and otherwise falls back to the first that
 * does.
 */
function signInPlace(services: Services, { identifier, tenantId }: v.InferOutput<typeof signInInput>) {
  const contact = contactKey(identifier);
  const providers = providersOf(services, contact);
  const provider =
    providers.find((company) => company.tenantId === tenantId) ??
    providers[0] ??
    refuse(404, 'portal_customer_not_found', [
      'No customer account has this e-mail or phone.',
      'Hakuna akaunti ya mteja yenye barua pepe au simu hii.',
    ]);
  return { contact, provider, tenant: forTenant(services, provider.tenantId) };
}

/**
 * The tenant is part of the key, so a code opened at one company is not met at another. Tenant t1
 * and contact c give customer-sign-in:t1:c.
 */
const receiverAt = ({ tenantId }: TenantContext, contact: string) => `customer-sign-in:${tenantId}:${contact}`;

/**
 * The subject noted in the grant decides which kind of record subjectId names; without a known
 * subject it is taken as a customer. A matter entrance carries no addressee, as personOf compares
 * addressees only for clients and customers.
 */
function entranceOf({ subjectId, details }: TokenGrant): Entrance {
  const addressee = details?.addressee;
  if (details?.subject === 'attorneys-client') return { addressee, clientId: subjectId };
  return details?.subject === 'attorneys-matter' ? { matterId: subjectId } : { addressee, customerId: subjectId };
}

export const portalSignInArea = defineArea({
  modules: [],
  routes: [
    servePublic('POST /portals/customer/login/request-otp', { body: signInInput }, (context) => {
      const { contact, provider, tenant } = signInPlace(context, context.body);
      const code = openCode(tenant, receiverAt(tenant, contact));
      const text = inBoth([
        `${provider.displayName}: your customer portal code is ${code}. Never share it.`,
        `${provider.displayName}: msimbo wako wa portal ya mteja ni ${code}. Usimpe mtu yeyote.`,
      ]);
      // Straight to the outbox: staff could read the code in the company's message history.
      if (contact.includes('@'))
        tenant.outbox.send({
          channel: 'email',
          to: contact,
          subject: inBoth(['Your sign-in code', 'Msimbo wako wa kuingia']),
          text,
        });
      else sendSmsCode(tenant, contact, text);
      // The caller needs the chosen tenant to send it back with the code; it may differ from the
      // one asked for.
      return { tenantId: tenant.tenantId };
    }),
    servePublic(
      'POST /portals/customer/login/verify-otp',
      { body: v.object({ ...signInInput.entries, otp: shortText }) },
      (context) => {
        const { contact, tenant } = signInPlace(context, context.body);
        // The receiver key must be built exactly as in the request step, or no code would be found
        // under it.
        const outcome = meetCode(tenant, receiverAt(tenant, contact), context.body.otp);
        if (outcome === 'expired')
          refuse(400, 'portal_otp_expired', ['The code has expired.', 'Muda wa msimbo umeisha.']);
        if (outcome === 'wrong') refuse(400, 'portal_otp_invalid', ['The code is not correct.', 'Msimbo si sahihi.']);
        // The entrance holds only the proven contact, so personOf looks up afresh what it opens.
        return openSession(tenant, { contact }, 'otp');
      },
    ),
    servePublic('POST /portals/customer/sessions/exchange', { body: v.object({ token: shortText }) }, (context) => {
      const { token } = context.body;
      // The token is looked up twice to tell two failures apart. No stored grant with this hash is
      // answered as a used link, while a stored grant that findGrant does not return is answered
      // as an expired one.
      const [known] = tokenGrants.acrossTenants(context, { tokenHash: hashOf(token), kind: LINK });
      if (!known) refuse(400, 'portal_link_used', ['This link has been used already.', 'Kiungo hiki kimeshatumika.']);
      const grant =
        findGrant(context, token, LINK) ??
        refuse(400, 'portal_link_expired', ['This link has expired.', 'Muda wa kiungo hiki umeisha.']);
      const tenant = forTenant(context, grant.tenantId);
      const entrance = entranceOf(grant);
      // Checked before the token is spent: a link whose record is gone, or is no longer for its
      // addressee, yields no name.
      if (!personOf(tenant, entrance).name)
        refuse(400, 'portal_link_revoked', ['This link is no longer valid.', 'Kiungo hiki hakitumiki tena.']);
      // Revoked before the session opens, so that one link cannot open a second session.
      revokeToken(tenant, grant);
      // A grant with openedBy becomes a staff view, which openSession gives a shorter life, and
      // the opener is carried over to the new session.
      return openSession(tenant, entrance, grant.openedBy ? STAFF_VIEW : 'magic_link', grant.openedBy);
    }),
    customerPortal.portalRoute('GET /portals/customer/sessions/:sessionId', (context) =>
      describeSession(context, personAt(context), context.grant.details?.authMode),
    ),
    customerPortal.portalRoute(
      'POST /portals/customer/sessions/switch-provider',
      { body: v.object({ switchToken: shortText, tenantId: shortText }) },
      (context) => {
        const { contact, visitorId } = context.subject;
        // Needs both a proven contact and a switch token issued to this very visitor. Someone who
        // came by a link has no contact and is refused; a missing grant gives undefined, which
        // matches no visitorId.
        if (!contact || findGrant(context, context.body.switchToken, SWITCH_TOKEN)?.subjectId !== visitorId) {
          refuse(403, 'switch_not_allowed', [
            'Sign in with a code to switch company.',
            'Ingia kwa msimbo ili kubadilisha kampuni.',
          ]);
        }
        // The list is worked out again from the contact, so a company that no longer knows it
        // cannot be chosen, whatever the page still shows.
        const provider =
          providersOf(context, contact).find(({ tenantId }) => tenantId === context.body.tenantId) ??
          refuseAsMissing('provider');
        // No clientId is passed on, as the ids of the present company mean nothing in the other
        // one.
        return { session: openSession(forTenant(context, provider.tenantId), { contact }, 'otp') };
      },
    ),
    customerPortal.portalRoute('GET /portals/customer/companies', (context) => {
      const { companies: fronted, client } = personAt(context);
      return {
        companies: fronted.map(({ clientId, displayName }) => ({
          clientId,
          displayName,
          current: clientId === client?.clientId,
        })),
      };
    }),
    customerPortal.portalRoute(
      'POST /portals/customer/companies/switch',
      { body: v.object({ clientId: shortText }) },
      (context) => {
        // A visitor who came by a link has an empty company list, so the search below ends in a
        // refusal for them.
        const { companies: fronted, contact } = personAt(context);
        const { clientId } =
          fronted.find((company) => company.clientId === context.body.clientId) ?? refuseAsMissing('company');
        // The contact stays in the entrance and clientId only picks among its companies. The pair
        // makes another entrance key, hence a visitor record of its own for each company chosen.
        return openSession(context, { contact, clientId }, 'otp');
      },
    ),
  ],
});
