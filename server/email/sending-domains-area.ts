/*
 * Keeps a company's sending domains and the state of their mail records. Setup stores a domain as
 * pending, and validation later writes what checkMailRecords finds onto that same row. The domain
 * itself is the row's id, so the routes share one cleaned spelling of it. Listing needs no
 * administrator, while the three changing routes do.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import type { SendingDomain } from '#contract/notifications/senders.ts';
import { checkMailRecords } from '#server/outside/name-service.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const sendingDomains = defineCollection<SendingDomain, 'domain'>({
  name: 'sending-domains',
  module: 'messaging',
  noun: 'domain',
  idField: 'domain',
});

/**
 * Trimming and lowercasing come before the pattern, which accepts lowercase only: " Shamba.Co.TZ "
 * is checked and stored as "shamba.co.tz".
 */
const domainBody = v.object({
  domain: v.pipe(
    v.string(),
    v.trim(),
    v.toLowerCase(),
    v.maxLength(253),
    v.regex(/^([a-z\d-]+\.)+[a-z]{2,}$/, inBoth(['Not a valid domain name.', 'Jina la kikoa si sahihi.'])),
  ),
});

export const sendingDomainsArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /domain-auth', (context) => ({ domains: sendingDomains.list(context) })),
    serve('POST /domain-auth/setup', { admin: true, body: domainBody }, (context) => {
      // Setting up a domain twice returns the existing row, so statuses already found are not
      // reset to pending.
      const { domain } = context.body;
      return (
        sendingDomains.find(context, domain) ??
        sendingDomains.insert(context, { domain, spfStatus: 'pending', dmarcStatus: 'pending' })
      );
    }),
    serve('POST /domain-auth/validate', { admin: true, body: domainBody }, (context) =>
      sendingDomains.update(context, context.body.domain, checkMailRecords(context.body.domain)),
    ),
    serve('DELETE /domain-auth/:domain', { admin: true }, (context) => {
      sendingDomains.remove(context, context.params.domain);
      return { ok: true };
    }),
  ],
});
