/*
 * Lets the user say who gets the mail: typed or searched addresses in the To field, and groups
 * held by the audience. To stays plain text, which is split on each render and written back as a
 * joined list, while picks and remembered people go into the audience. The summary reads both
 * sources, so it follows a change in either.
 */
import { useSignal } from '@preact/signals';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { firstOfEach, searchPeople } from '#features/audience/people-search.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Field } from '#ui/form/field.ts';
import type { Option } from '#ui/form/options/options.ts';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { groups } from '../records.ts';
import type { Audience, PickedGroup } from './audience.ts';
import { addressesIn, CRM_EMAIL_MAX, type Recipient, tooManyText } from './mail-rules.ts';

interface AreaProps {
  audience: Audience;
  to: Field<string>;
}

/**
 * Turns found people into suggestions, one for each address whatever its case. The whole person
 * travels in the option, so that a selection brings name and phone along and not just the address.
 */
async function findAddresses(text: string): Promise<Result<(Option & { person: Recipient })[]>> {
  const found = await searchPeople(text, 8);
  if (!found.ok) return fail(lang('Search failed', 'Imeshindwa kutafuta'));
  return succeed(
    firstOfEach(found.data, (person) => person.emailAddress?.toLowerCase()).map(
      ({ emailAddress: email = '', fullName, phoneNumber, companyName }) => ({
        value: email,
        label: fullName || email,
        sub: email,
        aside: companyName,
        person: { email, name: fullName, phone: phoneNumber },
      }),
    ),
  );
}

const peopleText = (count: number) => lang(counted(count, 'person', 'people'), `watu ${count}`);

/**
 * Has two forms. With a group picked, the addresses fold into badges beside a link; otherwise, or
 * once unfolded, the text field and the people search are shown.
 */
function Addresses({ audience, to }: AreaProps) {
  const typed = useSignal('');
  // Nothing sets this back, so the fields stay open for as long as this component is mounted, even
  // if groups are dropped and picked again.
  const isUnfolded = useSignal(false);
  const hasGroup = audience.picked.value.length > 0;
  const addresses = addressesIn(to.value);

  // The search text is cleared even when the address is already there. The person is remembered
  // before To changes, so name and phone are known by the time the new text is read.
  function add(person: Recipient) {
    typed.value = '';
    if (addresses.some((address) => address.toLowerCase() === person.email.toLowerCase())) return;
    audience.remember(person);
    // Rebuilt from the split pieces, which also evens out the separators: "a;b" with c added
    // becomes "a, b, c".
    to.value = [...addresses, person.email].join(', ');
  }

  // Removing a badge filters by the exact text, so an address typed twice in the same spelling
  // goes with a single click.
  if (hasGroup && !isUnfolded.value) {
    return (
      <Row gap="tight">
        {addresses.map((address) => (
          <Badge onRemove={() => (to.value = addresses.filter((other) => other !== address).join(', '))}>
            {address}
          </Badge>
        ))}
        <Button variant="link" onClick={() => (isUnfolded.value = true)}>
          {addresses.length > 0
            ? lang('Add more extra addresses', 'Ongeza anwani zaidi')
            : lang('Add extra addresses not in the group', 'Ongeza anwani zisizo kwenye kundi')}
        </Button>
      </Row>
    );
  }
  return (
    <>
      <TextField
        field={to}
        label={lang('To', 'Kwa')}
        placeholder={
          hasGroup
            ? lang('Extra address not in the group', 'Anwani isiyo kwenye kundi')
            : lang('One address, or leave empty and pick a group', 'Anwani moja, au acha wazi uchague kundi')
        }
      />
      <SuggestField
        field={typed}
        label={lang('Find a lead or contact', 'Tafuta mtarajiwa au anwani')}
        search={findAddresses}
        loadingText={lang('Searching…', 'Inatafuta…')}
        noMatch={lang('No contacts with an email address found', 'Hakuna anwani yenye barua pepe iliyopatikana')}
        onSelect={({ person }) => add(person)}
      />
    </>
  );
}

function GroupSearch({ audience }: { audience: Audience }) {
  const typed = useSignal('');
  const picked = audience.picked.value;
  // Undefined until the groups have loaded, which is different from an empty list. Picked groups
  // remain among the options, marked as selected.
  const options = groups.data?.map(({ groupId, groupName, memberCount = 0 }) => ({
    value: groupId,
    label: groupName || groupId,
    sub: picked.some((group) => group.groupId === groupId) ? lang('Selected', 'Limechaguliwa') : undefined,
    aside: CRM_WORDS.contacts(memberCount),
  }));
  // A group is picked before its members are known, so people can be missing and the chip shows a
  // loading text in place of a number.
  const chipText = ({ name, people }: PickedGroup) =>
    `${name} · ${people ? peopleText(people.length) : lang('Loading…', 'Inapakia…')}`;
  return (
    <>
      <SuggestField
        wide
        field={typed}
        label={lang('Groups', 'Makundi')}
        placeholder={
          picked.length > 0
            ? lang('Add another group', 'Ongeza kundi jingine')
            : lang(
                'Search a group — each member gets their own email',
                'Tafuta kundi — kila mwanachama hupata barua pepe yake',
              )
        }
        options={options}
        madeFrom={groups}
        failed={lang('Could not load groups', 'Imeshindwa kupakia makundi')}
        limit={12}
        loadingText={lang('Loading groups…', 'Inapakia makundi…')}
        noMatch={lang('No group matches', 'Hakuna kundi linalolingana')}
        onSelect={({ value, label }) => {
          // Empties the search so that a further group can be looked for; the picked one shows as
          // a badge below. The label is the group's name, or its id when it has no name.
          typed.value = '';
          audience.pick(value, label);
        }}
      />
      {picked.length > 0 && (
        <Row gap="tight">
          {picked.map((group) => (
            <Badge tone="accent" onRemove={() => audience.drop(group.groupId)}>
              {chipText(group)}
            </Badge>
          ))}
        </Row>
      )}
    </>
  );
}

function AudienceSummary({ audience, to }: AreaProps) {
  // Groups that are still loading are left out of the names and the skipped count. Without a
  // loaded group there is no summary, and so no warning here about too many recipients;
  // problemWith still checks the limit on submission.
  const loaded = audience.picked.value.filter(({ people }) => people);
  if (loaded.length === 0) return null;
  const inGroups = audience.members().length;
  const total = audience.recipients(to.value).length;
  // What To adds beyond the members: if the groups hold 40 people and the recipients come to 42,
  // the text speaks of 2 extra addresses.
  const extra = total - inGroups;
  const skipped = sumBy(loaded, (group) => group.skipped);
  const names = loaded.map(({ name }) => name).join(', ');
  return (
    <Notice>
      <div>
        {lang(
          `${peopleText(inGroups)} in ${names} will each receive their own email. Nobody else in the group sees their address.`,
          `Watu ${inGroups} wa ${names} watapokea kila mmoja barua pepe yake. Hakuna mwingine kundini anayeona anwani yake.`,
        )}
      </div>
      {extra > 0 && (
        <div>
          {lang(
            `Plus ${counted(extra, 'extra address', 'extra addresses')} from To.`,
            `Pamoja na anwani ${extra} za ziada.`,
          )}
        </div>
      )}
      {skipped > 0 && (
        <div>
          {lang(
            `${counted(skipped, 'member has', 'members have')} no email and will be skipped.`,
            skipped === 1
              ? 'Mwanachama 1 hana barua pepe na atarukwa.'
              : `Wanachama ${skipped} hawana barua pepe na watarukwa.`,
          )}
        </div>
      )}
      {total > CRM_EMAIL_MAX && (
        <Text strong tone="danger">
          {tooManyText()}
        </Text>
      )}
    </Notice>
  );
}

/**
 * All three parts get the same audience, through which a pick in the group search folds the
 * address part and fills the summary.
 */
export function RecipientArea(props: AreaProps) {
  return (
    <>
      <Addresses {...props} />
      <GroupSearch audience={props.audience} />
      <AudienceSummary {...props} />
    </>
  );
}
