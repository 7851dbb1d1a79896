import type { Person } from '#contract/crm/contact.ts';
import type { LeadStatus } from '#contract/crm/lead.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { isNamed } from '#ui/form/options/options.ts';
import { toPhone, toText } from '../data-import/cell-values.ts';
import { headsPhones, normalizeHeader } from '../data-import/guess-mapping.ts';
import type { ImportIssue, ParsedFile } from '../data-import/import-spec.ts';
import type { NeededHeadings } from '../data-import/parse-file.ts';
import { leadStages } from '../lead-stages.ts';

export type RecordType = 'contact' | 'lead';

export interface ImportedPerson {
  row: number;
  person: Person & { fullName: string };
  /** For leads only. */
  source: string | undefined;
  status: LeadStatus;
  /** What the row calls its stage, where that is none of ours. */
  unknownStage?: string | undefined;
}

export interface ReadPeople {
  people: ImportedPerson[];
  issues: ImportIssue[];
}

/** Our templates' headers, common spellings, and those of address-book exports ("Phone 2 - Value"). */
const HEADERS = {
  fullName: /^(name|fullname|displayname|(contact|customer|lead)name|jina|jinakamili)$/,
  firstName: /^(firstname|givenname|jinalakwanza)$/,
  middleName: /^(middlename|additionalname|jinalakati)$/,
  lastName: /^(lastname|familyname|surname|jinalamwisho)$/,
  phones:
    /^((mobile|home|business|work|other|primary)?(phone|mobile|tel|telephone|cell)(number|no)?\d*(value)?|simu|nambayasimu)$/,
  emails: /^(email\d*(address|value)?|baruapepe)$/,
  companyName: /^(company(name)?|organi[sz]ation\d*(name)?|kampuni)$/,
  jobTitle: /^(jobtitle|position|organi[sz]ation\d*title|cheo)$/,
  notes: /^(notes?|maelezo)$/,
  source: /^(source|leadsource|chanzo)$/,
  stage: /^(stage|status|hatua)$/,
};

/** One of these columns must be there, since nobody is imported without a name. */
export const PEOPLE_HEADINGS: NeededHeadings = {
  isNeeded(heading) {
    const form = normalizeHeader(heading);
    return [HEADERS.fullName, HEADERS.firstName, HEADERS.lastName, HEADERS.companyName].some((rule) => rule.test(form));
  },
  understood: ['Name', 'Full Name', 'First Name', 'Company', 'Jina', 'Kampuni'],
};

const LONGEST_NAME = 254;
const LONGEST_NOTE = 4000;

/** Exports put several values in one cell as "a ::: b"; people type a comma or a slash. */
const splitValues = (cells: string[]) => cells.flatMap((cell) => cell.split(/\s*(?::::|[;,/])\s*/)).filter(Boolean);

/** As a deal calls the stages that a lead has, too. */
const DEAL_NAMES: Partial<Record<LeadStatus, string[]>> = {
  qualified: ['Umehakikiwa'],
  proposal: ['Proposal Sent'],
  won: ['Umepatikana'],
  lost: ['Umeshindikana'],
};

function stageOf(typed?: string): Pick<ImportedPerson, 'status' | 'unknownStage'> {
  const stage =
    typed &&
    leadStages
      .options()
      .find(({ value, label, also }) =>
        isNamed({ value, label, also: [value, ...also, ...(DEAL_NAMES[value] ?? [])] }, typed),
      );
  return stage ? { status: stage.value } : { status: 'lead', unknownStage: typed };
}

/**
 * A contact row with several numbers becomes one contact for each; a lead keeps its first.
 * A company with no person named is a lead, but a contact only when it can be reached.
 */
export function rowsToContacts(
  { headers, rows, leftOut = [] }: Omit<ParsedFile, 'name'>,
  type: RecordType,
): ReadPeople {
  const forms = headers.map(normalizeHeader);
  const positions = new Map(
    Object.values(HEADERS).map((pattern) => [
      pattern,
      forms.flatMap((form, index) => (pattern.test(form) ? index : [])),
    ]),
  );
  const columnOf = (place: number) => rows.map(({ cells }) => cells[place]);
  const contactPhones = headers.flatMap((header, place) => (headsPhones(header, columnOf(place)) ? place : []));
  positions.set(HEADERS.phones, [...new Set([...(positions.get(HEADERS.phones) ?? []), ...contactPhones])]);
  const read: ReadPeople = { people: [], issues: [...leftOut] };

  for (const { row, cells } of rows) {
    const all = (pattern: RegExp) =>
      (positions.get(pattern) ?? []).flatMap((position) => toText(cells[position]) ?? []);
    const first = (pattern: RegExp) => all(pattern)[0];

    const parts = {
      firstName: first(HEADERS.firstName),
      middleName: first(HEADERS.middleName),
      lastName: first(HEADERS.lastName),
    };
    const companyName = first(HEADERS.companyName);
    const typed = splitValues(all(HEADERS.phones));
    const unread = typed.filter((phone) => toPhone(phone) === undefined).join(', ');
    if (unread) {
      const message = lang(`The phone number ${unread} cannot be read`, `Namba ya simu ${unread} haisomeki`);
      read.issues.push({ row, message });
      continue;
    }
    const phones = [...new Set(typed.map((phone) => normalizePhone(toPhone(phone))))].filter(Boolean);
    const emailAddress = splitValues(all(HEADERS.emails)).find((address) => address.includes('@'));
    const ownName = first(HEADERS.fullName) ?? Object.values(parts).filter(Boolean).join(' ');
    const companyWillDo = type === 'lead' || phones.length > 0 || emailAddress;
    const fullName = ownName || (companyWillDo && companyName);
    if (!fullName) {
      read.issues.push({ row, message: lang('Name is empty', 'Jina halijajazwa') });
      continue;
    }

    const person = {
      fullName,
      ...parts,
      emailAddress,
      companyName,
      jobTitle: first(HEADERS.jobTitle),
      notes: first(HEADERS.notes),
    };
    const { notes = '', ...names } = person;
    if (notes.length > LONGEST_NOTE || Object.values(names).some((text = '') => text.length > LONGEST_NAME)) {
      read.issues.push({ row, message: lang('A text is too long', 'Kuna maandishi marefu mno') });
      continue;
    }
    const pipeline = { source: first(HEADERS.source), ...stageOf(first(HEADERS.stage)) };
    for (const phoneNumber of type === 'contact' && phones.length > 0 ? phones : [phones[0]]) {
      read.people.push({ row, person: { ...person, phoneNumber }, ...pipeline });
    }
  }
  return read;
}
