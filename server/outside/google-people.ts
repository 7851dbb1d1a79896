/*
 * Makes up an address book and its labels. Everything about a person is worked out from their
 * place in the book by remainders, so each call gives the same people without storing them, and
 * the labels' members agree with the people's own memberships.
 */
import { type GoogleGroup, type GooglePerson, USER_LABEL } from '#contract/crm/google-people.ts';

const BOOK_SIZE = 1002;
const GIVEN =
  'Amina Baraka Daudi Eliza Faraji Grace Hamisi Imani Jabiri Khadija Lucas Mwanaidi Nuru Omari Pendo Rashidi Salma Tumaini Upendo Victor Witness Yusuf Zuhura Agnes Bakari Catherine Deo Esther Frank Gloria Hassan'.split(
    ' ',
  );
const FAMILY =
  'Mushi Kimaro Mwakalinga Nyoni Mbwana Swai Temba Komba Msuya Lema Mollel Kileo Magesa Chande Mrisho Njau Sanga Haule Mtui Urio Makame Shayo Minja Kapinga Mrema Tarimo Maro Ndunguru Kweka Mahenge Mgaya Kisanga Masanja'.split(
    ' ',
  );
const FIRMS = ['Pwani Builders Ltd', 'Tembo Transport', 'Mlimani Traders', 'Ziwa Fisheries Ltd', 'Jua Solar'];

const CUSTOMERS = 'contactGroups/customers';
const SUPPLIERS = 'contactGroups/suppliers';

/**
 * The first match wins. Place 0 is Amina Mushi, place 22 has only the given name Zuhura, and place
 * 46 is `Mama Rashidi`, with a display name alone.
 */
function namesOf(place: number): GooglePerson['names'] {
  if (place === BOOK_SIZE - 1) return [];
  // With 31 given and 33 family names, a pair returns only after 1023 places, beyond the 1002 in
  // the book. Lists whose lengths share a factor would repeat sooner.
  const givenName = GIVEN[place % GIVEN.length] ?? '';
  const familyName = FAMILY[place % FAMILY.length] ?? '';
  if (place % 47 === 46) return [{ displayName: `Mama ${givenName}` }];
  if (place % 41 === 40) return [{ displayName: `Fundi ${givenName}` }];
  if (place % 23 === 22) return [{ displayName: givenName, givenName }];
  return [{ displayName: `${givenName} ${familyName}`, givenName, familyName }];
}

function personAt(place: number): GooglePerson {
  const names = namesOf(place);
  // Undefined for the nameless last person. Place 1001 is not a multiple of three, so no address
  // is built from it; another book size could change that.
  const mailbox = names?.[0]?.displayName?.toLowerCase().replace(' ', '.');
  // Both labels meet at every 340th place: 0, 340 and 680.
  const labels = [...(place % 20 === 0 ? [CUSTOMERS] : []), ...(place % 68 === 0 ? [SUPPLIERS] : [])];
  return {
    resourceName: `people/c${place + 1}`,
    names,
    phoneNumbers: place % 29 === 28 ? [] : [{ value: `0${768_100_000 + place * 731}` }],
    emailAddresses: place % 3 === 0 ? [{ value: `${mailbox}${place}@example.test` }] : [],
    organizations: place % 4 === 0 ? [{ name: FIRMS[place % FIRMS.length] ?? '', title: 'Buyer' }] : [],
    memberships: labels.map((contactGroupResourceName) => ({ contactGroupMembership: { contactGroupResourceName } })),
  };
}

/** The one address book of the sandbox: more than a page of people, the last of them nameless. */
export function sandboxPeople(): GooglePerson[] {
  return Array.from({ length: BOOK_SIZE }, (_, place) => personAt(place));
}

/**
 * Members are found by scanning the people's memberships, so a label needs no list of its own. The
 * system group comes without members.
 */
export function sandboxLabels(): GoogleGroup[] {
  const people = sandboxPeople();
  const label = (resourceName: string, name: string) => ({
    resourceName,
    name,
    groupType: USER_LABEL,
    memberResourceNames: people
      .filter(({ memberships = [] }) =>
        memberships.some((one) => one.contactGroupMembership?.contactGroupResourceName === resourceName),
      )
      .flatMap((person) => person.resourceName ?? []),
  });
  return [
    { resourceName: 'contactGroups/starred', name: 'starred', groupType: 'SYSTEM_CONTACT_GROUP' },
    label(CUSTOMERS, 'Customers'),
    label(SUPPLIERS, 'Suppliers'),
  ];
}
