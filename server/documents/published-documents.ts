/*
 * Stores a member's HTML under a random key and serves it to whoever holds the address, for one
 * hour. Publishing needs a signed-in member, opening does not, so the key is all that guards a
 * page.
 */
import { randomBytes } from 'node:crypto';
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { HOUR_MS } from '#contract/durations.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const LIFETIME_MS = HOUR_MS;

/** A member's markup is served from our origin, so it gets an origin of its own and no scripts. */
const POLICY = "sandbox allow-modals; default-src 'none'; img-src * data:; font-src *; style-src 'unsafe-inline'";

interface PublishedDocument {
  documentId: string;
  /** The unguessable part of the address. */
  key: string;
  fileName: string;
  html: string;
}

const published = defineCollection<PublishedDocument, 'documentId'>({
  name: 'published-documents',
  module: 'messaging',
  noun: 'published document',
  idField: 'documentId',
  indexes: ['key'],
});

/**
 * Age is counted from createdAt, and a page exactly one hour old still opens.
 */
const hasExpired = ({ createdAt }: { createdAt: string }) => Date.now() - Date.parse(createdAt) > LIFETIME_MS;

const publishRequest = v.object({
  fileName: v.string(),
  html: v.pipe(v.string(), v.nonEmpty(inBoth(['The document is empty.', 'Hati haina kitu.']))),
});

export const publishedDocumentRoutes = [
  serve('POST /messaging/document-html', { body: publishRequest }, (context) => {
    // Old pages are removed only when the same company publishes again, so expired ones can linger
    // and the GET route must check the age itself.
    for (const old of published.list(context).filter(hasExpired)) published.remove(context, old.documentId);
    // 24 random bytes give a key of 48 hex digits.
    const { key, fileName } = published.insert(context, { ...context.body, key: randomBytes(24).toString('hex') });
    return { downloadUrl: `/messaging/document-html/${key}`, fileName };
  }),

  servePublic('GET /messaging/document-html/:key', (context) => {
    // The request names no company, so the key is searched across all of them.
    const [document] = published.acrossTenants(context, { key: context.params.key });
    if (!document || hasExpired(document))
      refuse(404, 'document_not_found', ['This link has expired.', 'Muda wa kiungo hiki umeisha.']);
    return new Response(document.html, {
      headers: {
        'content-type': 'text/html; charset=utf-8',
        'content-security-policy': POLICY,
        'cache-control': 'no-store',
      },
    });
  }),
];
