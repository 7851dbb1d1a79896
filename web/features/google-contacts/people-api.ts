/*
 * Reads a member's address book straight from Google in the browser. `openPeopleApi` gets an
 * access token from the CRM server and closes over it in a small client with calls for groups, one
 * label and all contacts. Failures of these calls come back as a `Result`, so callers check `ok`
 * and need no `try`.
 */
import type { GoogleGroup, GooglePerson } from '#contract/crm/google-people.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import {
  fail,
  isNetworkFailure,
  mapResult,
  type Query,
  type Result,
  succeed,
  withQuery,
} from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { crmData } from '../crm-data.ts';

const PAGE_SIZE = 1000;
const MOST_MEMBERS = 5000;
const PERSON_FIELDS = 'names,emailAddresses,phoneNumbers,organizations,memberships';

function peopleApi(accessToken: string) {
  // The body is awaited inside the `try`, so a reply that breaks off or is not JSON also ends as
  // "could not be reached" and does not throw.
  async function read<Reply>(path: string, query: Query): Promise<Result<Reply>> {
    try {
      const response = await fetch(withQuery(`${deployment.googlePeopleUrl}/v1/${path}`, query), {
        headers: { Authorization: `Bearer ${accessToken}` },
        cache: 'no-store',
      });
      if (response.ok) return succeed<Reply>(await response.json());
      return fail(lang(`Google refused the request (${response.status})`, `Google imekataa ombi (${response.status})`));
    } catch {
      return fail(lang('Google could not be reached', 'Google haikupatikana'));
    }
  }

  return {
    groups: async (groupFields: string) =>
      mapResult(
        await read<{ contactGroups?: GoogleGroup[] }>('contactGroups', { pageSize: PAGE_SIZE, groupFields }),
        ({ contactGroups = [] }) => contactGroups,
      ),

    // The resource name is itself the path of the label, and its members arrive in the same reply.
    label: (resourceName: string) => read<GoogleGroup>(resourceName, { maxMembers: MOST_MEMBERS }),

    // Pages are read one after another, since each needs the token of the one before. With 2,300
    // contacts in full pages, `onPage` hears 1000, 2000 and 2300.
    async everyone(onPage: (countSoFar: number) => void): Promise<Result<GooglePerson[]>> {
      const people: GooglePerson[] = [];
      let pageToken: string | undefined;
      do {
        const query = { personFields: PERSON_FIELDS, pageSize: PAGE_SIZE, pageToken };
        const page = await read<{ connections?: GooglePerson[]; nextPageToken?: string }>(
          'people/me/connections',
          query,
        );
        // One failed page fails the whole read; a partial address book is never returned.
        if (!page.ok) return page;
        // A page without `connections` adds nothing, but its token is still followed.
        people.push(...(page.data.connections ?? []));
        onPage(people.length);
        pageToken = page.data.nextPageToken;
      } while (pageToken);
      return succeed(people);
    },
  };
}

/** Google's People interface, with a fresh access token that is held for this one run. */
export async function openPeopleApi(withoutToken: string): Promise<Result<ReturnType<typeof peopleApi>>> {
  const reply = await crmData.call('GET /auth/google-contacts/token', {
    query: { userId: actingUserId() },
    cache: 'no-store',
  });
  // A network failure keeps its own kind, so that callers can word it as one. Any other failure,
  // or a reply without a token, becomes the caller's `withoutToken` text.
  if (!reply.ok && isNetworkFailure(reply)) return reply;
  return reply.ok && reply.data.accessToken ? succeed(peopleApi(reply.data.accessToken)) : fail(withoutToken);
}
