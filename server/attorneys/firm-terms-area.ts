/*
 * Three word lists of a law firm (case statuses, proceeding types and party roles) are served
 * here, each a fixed built-in part followed by the words the firm has added. defineTerms builds
 * all three; the GET routes read them with list and the POST routes go through findOrAdd, so
 * posting either stores a new word or gives back the one already there. Each POST asks for a right
 * of its own. The area also answers with the court packs and with the member's roles, permissions
 * and the role catalogue.
 */
import * as v from 'valibot';
import type { FirmTerm } from '#contract/attorneys/firm.ts';
import {
  CASE_STATUS_WORDS,
  PARTY_ROLE_WORDS,
  PROCEEDING_WORDS,
  STD_MATTER_STATUSES,
  STD_PROCEEDING_KINDS,
} from '#contract/attorneys/matter.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { shortText } from '#contract/field-shapes.ts';
import { isSameName } from '#contract/name-key.ts';
import type { Noun } from '#contract/record-names.ts';
import { inWords, type Words } from '#contract/wording.ts';
import { defineArea } from '#server/platform/area.ts';
import { permissionsOf } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { mayLogInAsClient } from './clients/portal-links.ts';
import { COURT_PACKS } from './court-packs.ts';
import { defineFirmRecords, FIRM_AREA } from './firm-records.ts';

/** A list of built-in words, to which a firm adds its own. */
function defineTerms(
  noun: Noun,
  builtIn: readonly Pick<FirmTerm, 'key' | 'closes'>[],
  words: Readonly<Record<string, Words>>,
) {
  const own = defineFirmRecords<FirmTerm, 'key'>(noun, 'key');
  // Built once at load and shared by all firms, so a built-in carries a label made from its key;
  // the wording in both languages waits for labelOf.
  const standard = builtIn.map((term): FirmTerm => ({ ...term, label: inWords(term.key), standard: true }));
  const list = (context: TenantContext): FirmTerm[] => [...standard, ...own.list(context)];
  return {
    list,
    // Built-ins come first in the list, so one of them wins over a firm's own word with the same
    // key.
    find: (context: TenantContext, key: string | undefined) => list(context).find((term) => term.key === key),
    /** As a later reader sees it, in their own language. */
    labelOf({ key, label, standard }: FirmTerm): string {
      // A word the firm typed is shown as typed. A built-in whose key is missing from the words
      // falls back on its label.
      const both = standard ? words[key] : undefined;
      return both ? inBoth(both) : label;
    },
    findOrAdd(context: TenantContext, { label, closes }: Pick<FirmTerm, 'label' | 'closes'>): FirmTerm {
      if (!label) refuse(400, 'label_required', ['Enter a name.', 'Weka jina.']);
      const known = list(context).find((term) => isSameName(term.label, label));
      // Where the name is known, the existing word comes back unchanged and the closes sent with
      // it is dropped.
      return known ?? own.insert(context, { label, closes });
    },
  };
}

const byKey = (words: object) => Object.keys(words).map((key) => ({ key }));

/**
 * Passed whole rather than as bare keys, so that a status can bring its own closes.
 */
export const matterStatuses = defineTerms('case status', STD_MATTER_STATUSES, CASE_STATUS_WORDS);
export const proceedingTypes = defineTerms(
  'proceeding type',
  STD_PROCEEDING_KINDS.map((key) => ({ key })),
  PROCEEDING_WORDS,
);
export const partyRoles = defineTerms('party role', byKey(PARTY_ROLE_WORDS), PARTY_ROLE_WORDS);

const body = v.object({ label: shortText, closes: v.optional(v.boolean()) });
const { right } = firmRoles;

export const firmTermsArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/matter-statuses', (context) => ({ statuses: matterStatuses.list(context) })),
    serve('GET /attorneys/proceeding-types', (context) => ({ types: proceedingTypes.list(context) })),
    serve('GET /attorneys/party-roles', (context) => ({ roles: partyRoles.list(context) })),
    serve('POST /attorneys/matter-statuses', { body, permission: right('matters.write') }, (context) =>
      matterStatuses.findOrAdd(context, context.body),
    ),
    serve('POST /attorneys/proceeding-types', { body, permission: right('hearings.write') }, (context) =>
      proceedingTypes.findOrAdd(context, context.body),
    ),
    serve('POST /attorneys/party-roles', { body, permission: right('parties.write') }, (context) =>
      partyRoles.findOrAdd(context, context.body),
    ),
    serve('GET /attorneys/court-packs', () => ({ packs: COURT_PACKS })),
    serve('GET /attorneys/rbac/me', (context) => ({
      roles: context.member.roles,
      permissions: permissionsOf(context, firmRoles),
      canImpersonateClientPortal: mayLogInAsClient(context),
      catalog: Object.entries(firmRoles.roles).map(([key, { label, permissions }]) => ({ key, label, permissions })),
    })),
  ],
});
