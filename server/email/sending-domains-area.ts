import * as v from 'valibot';
import type { SendingDomain } from '#contract/notifications/senders.ts';
import { checkMailRecords } from '#server/outside/name-service.ts';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const sendingDomains = defineCollection<SendingDomain, 'domain'>({
  name: 'sending-domains',
  module: 'messaging',
  noun: 'domain',
  idField: 'domain',
});

const domainBody = v.object({
  domain: v.pipe(
    v.string(),
    v.trim(),
    v.toLowerCase(),
    v.maxLength(253),
    v.regex(/^([a-z\d-]+\.)+[a-z]{2,}$/, 'Not a valid domain name.'),
  ),
});

export const sendingDomainsArea = defineArea({
  prefix: '/api/domain-auth',
  modules: 'any-member',
  routes: [
    route('GET /', (context) => ({ domains: sendingDomains.list(context) })),
    route('POST /setup', { admin: true, body: domainBody }, (context) => {
      const { domain } = context.body;
      return (
        sendingDomains.find(context, domain) ??
        sendingDomains.insert(context, { domain, spfStatus: 'pending', dmarcStatus: 'pending' })
      );
    }),
    route('POST /validate', { admin: true, body: domainBody }, (context) =>
      sendingDomains.update(context, context.body.domain, checkMailRecords(context.body.domain)),
    ),
    route('DELETE /:domain', { admin: true }, (context) => {
      sendingDomains.remove(context, context.params.domain);
      return { ok: true };
    }),
  ],
});
