/*
 * Lets a borrower register with a lender through a shareable link and later correct their own
 * details. A link's token or alias is looked up across all tenants, and the lender it belongs to
 * becomes the context for everything that follows. Registration checks that the phone and ID
 * number are free, creates the client, adds the photo and consent dates, sets the password and
 * then opens a session. The later update of details runs the same uniqueness check but lets the
 * borrower's own stored numbers through.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { PORTAL_ADDRESS } from '#contract/microfinance/portal/borrower-portal.ts';
import { headOffice } from '#server/platform/company/locations.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { publicLink } from '#server/platform/http/own-hosts.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { changeRecord } from '../change-log.ts';
import { institutionName } from '../client-messages.ts';
import { fullNameOf, registerClient, requireOwnIdentity, storedPhoto } from '../clients/client-register.ts';
import { clients } from '../records.ts';
import {
  asAuthor,
  asBorrower,
  asClient,
  borrowers,
  kycInput,
  openSession,
  portalPassword,
  setPortalPassword,
} from './borrowers.ts';

/** One for each lender, made when it is first asked for. It stays as it is, since it may be in print. */
const signUpLinks = defineCollection<{ token: string; alias: string }, 'token'>({
  name: 'mf-sign-up-links',
  module: 'microfinance',
  noun: 'link',
  idField: 'token',
  indexes: ['alias'],
  inBackups: false,
});

/**
 * The fields of the details form are reused, so registration and the later update accept the same
 * client data. Valibot's object drops keys that are not listed here.
 */
const registration = v.object({
  ...kycInput.entries,
  signupToken: v.optional(v.string()),
  signupAlias: v.optional(v.string()),
  password: portalPassword,
  dataPrivacyConsentGiven: v.literal(
    true,
    inBoth(['Data privacy consent is required.', 'Ridhaa ya faragha ya taarifa inahitajika.']),
  ),
});

/**
 * Builds the readable part of the link from the institution's name: "Umoja Finance Ltd." becomes
 * umoja-finance-ltd. A name without Latin letters or digits falls back to mikopo.
 */
function freeAlias(context: TenantContext): string {
  const name =
    institutionName(context)
      .toLowerCase()
      .match(/[a-z0-9]+/g)
      ?.join('-') ?? 'mikopo';
  let alias = name;
  // Aliases must be unique among all lenders, as the alias alone can find one. If umoja is taken,
  // umoja-2 is tried, then umoja-3, until no link answers.
  for (let count = 2; lenderOfLink(context, { alias }); count += 1) alias = `${name}-${count}`;
  return alias;
}

/**
 * A token that is given decides alone: when it matches nothing, the alias is not tried in its
 * place. The result is undefined when no link matches, and callers turn that into a refusal.
 */
export function lenderOfLink(
  services: Services,
  { token, alias = '' }: { token?: string; alias?: string },
): TenantContext | undefined {
  const [link] = signUpLinks.acrossTenants(services, token ? { token } : { alias });
  return link && forTenant(services, link.tenantId);
}

/**
 * The return type never lets this stand to the right of ??, so what remains is surely a lender.
 */
function refuseLink(): never {
  refuse(404, 'invalid_signup_link', [
    'This registration link is invalid. Ask your MFI for a new link.',
    'Kiungo hiki si sahihi. Omba kiungo kipya kutoka taasisi yako.',
  ]);
}

/** Nobody takes over a client who is on file, nor learns whose number it is. */
function requireUnclaimed(context: TenantContext, claimed: Partial<Client>, own?: Client): void {
  // An empty value is not looked up, and neither is one equal to the client's own, since saving an
  // unchanged number would otherwise count the client as a duplicate of themselves.
  const isTaken = (field: 'phoneNumber' | 'nationalId') => {
    const value = claimed[field];
    return Boolean(value) && value !== own?.[field] && clients.count(context, { [field]: value }) > 0;
  };
  if (!isTaken('phoneNumber') && !isTaken('nationalId')) return;
  refuse(409, 'already_registered', [
    'This phone or ID number is already registered. Sign in, reset your password, or ask your MFI.',
    'Simu au kitambulisho hiki kimeshasajiliwa. Ingia, weka upya nenosiri, au uliza taasisi yako.',
  ]);
}

/** Only a new picture counts: an address could name another person's file. */
function newPhoto(context: TenantContext, clientId: string, photoUrl: string | null | undefined) {
  // The empty object leaves the photo out of the update, so the stored one stays as it was.
  return photoUrl?.startsWith('data:') ? { photoUrl: storedPhoto(context, clientId, photoUrl) } : {};
}

/**
 * Consent given again keeps its first date: given on 1 March and confirmed on 10 May, it still
 * says 1 March. Withdrawing it clears the date, so a later consent starts from that later day.
 */
function bureauConsent(isGiven: boolean, before?: Client) {
  return { crbConsentGiven: isGiven, crbConsentAt: isGiven ? (before?.crbConsentAt ?? today()) : null };
}

function register(lender: TenantContext, input: v.InferOutput<typeof registration>): Client {
  // The link fields, password and photo are taken out here so that they do not end up among the
  // client's details.
  const { signupToken: _token, signupAlias: _alias, password, photoUrl, ...details } = input;
  requireUnclaimed(lender, details);
  const registered = registerClient(
    { ...lender, userId: 'client:sign-up' },
    { ...details, branchId: headOffice(lender).branchId },
  );
  // This has to be a second step, because storing the photo needs the client id that registration
  // has just produced.
  const client = clients.update(lender, registered.clientId, {
    ...newPhoto(lender, registered.clientId, photoUrl),
    ...bureauConsent(details.crbConsentGiven),
    dataPrivacyConsentAt: today(),
  });
  setPortalPassword(asClient(lender, client), client, password);
  return client;
}

export const signUpRoutes = [
  serve('GET /mf/client-portal/signup-link', (context) => {
    // The first request inserts the link and later ones find it, so the same address comes back
    // each time. Only the alias is supplied; the token is read from the inserted record.
    const { alias, token } = signUpLinks.list(context)[0] ?? signUpLinks.insert(context, { alias: freeAlias(context) });
    return { url: publicLink(`${PORTAL_ADDRESS}${alias}?signup=${token}`, context.request) };
  }),

  servePublic('GET /mf/client-portal/signup-info', (context) => ({
    institutionName: institutionName(lenderOfLink(context, context.query) ?? refuseLink()),
  })),

  servePublic('POST /mf/client-portal/register', { body: registration }, (context) => {
    const lender =
      lenderOfLink(context, { token: context.body.signupToken, alias: context.body.signupAlias }) ?? refuseLink();
    return reply(201, openSession(lender, register(lender, context.body)));
  }),

  borrowers.portalRoute('PUT /mf/client-portal/kyc', { body: kycInput }, (context) => {
    const { photoUrl, crbConsentGiven, ...details } = context.body;
    const { subject } = context;
    // The stored record is overlaid with what was sent, so the identity check and the full name
    // work on the complete client and not only on the submitted fields.
    const next = { ...subject, ...details };
    requireUnclaimed(context, details, subject);
    requireOwnIdentity(context, next);
    const changes = {
      ...details,
      ...newPhoto(context, subject.clientId, photoUrl),
      ...bureauConsent(crbConsentGiven, subject),
      fullName: fullNameOf(next),
    };
    return asBorrower(
      context,
      changeRecord(asAuthor(context), clients, subject.clientId, changes, { action: 'kyc_updated' }),
    );
  }),
];
