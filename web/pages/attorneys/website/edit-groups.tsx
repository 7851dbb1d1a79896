/*
 * Lays out the studio's editing side as folds for identity, pages, navigation, content lists,
 * social links, colours and address. The groups share one editor state: plain fields write to it
 * as they change, whereas the dialogs for lists and pages hold their own values until they are
 * submitted. Each change replaces the fields it names through edit, and none of the groups sends
 * anything to the server. The address fold is the exception in that it binds to domainFields
 * instead.
 */
import { LIST_KEYS, type ListKey, pageIdOf, type SitePage, type Texts } from '#contract/attorneys/website/site.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Fold } from '#ui/display/fold.tsx';
import { Item, ItemList, ShortList } from '#ui/display/item-list.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { AddressFields } from './address-fields.tsx';
import { BODY, NAV_LABEL, openPage, PageFlags, pageLabel, PICTURE, TITLE } from './page-editor.tsx';
import { domainFields, edit, editor, editorFields } from './studio-state.ts';
import { AddButton, Entries, TextFields, type TextSpec } from './text-fields.tsx';

/**
 * Each entry gives the key in the editor state, the English label, the Swahili label and, where
 * needed, the kind of input. The key must match the stored field, since TextFields reads and
 * writes by it.
 */
const IDENTITY: TextSpec[] = [
  ['tagline', 'Tagline', 'Kaulimbiu', 'both'],
  ['firmName', 'Firm name', 'Jina la kampuni'],
  ['phone', 'Phone', 'Simu'],
  ['email', 'Email', 'Barua pepe'],
  ['whatsapp', 'WhatsApp', 'WhatsApp'],
  ['address', 'Address / map location', 'Anwani / mahali kwenye ramani'],
  ['branchAddress', 'Branch address', 'Anwani ya tawi'],
  ['officeHours', 'Office hours', 'Saa za kazi'],
  ['mapQuery', 'Google Maps query', 'Utafutaji wa Google Maps'],
  ['mapEmbedUrl', 'Map embed URL (optional)', 'Kiungo cha ramani (si lazima)'],
];

const BRAND_PICTURES: TextSpec[] = [
  ['logoUrl', 'Logo', 'Nembo', 'picture'],
  ['heroImageUrl', 'Hero image', 'Picha kuu', 'picture'],
];

/**
 * Typed by ListKey, so a list added to the contract needs a name here before the code compiles.
 */
const listNames = vocabulary<ListKey>({
  practiceAreas: ['Practice areas', 'Maeneo ya utaalamu'],
  services: ['Services', 'Huduma'],
  team: ['Team', 'Timu'],
  testimonials: ['Testimonials', 'Shuhuda'],
  faqs: ['FAQs', 'Maswali ya kawaida'],
});

/**
 * For people, title holds the name and subtitle the position, which is why the labels differ from
 * the usual ones. Testimonials use the same shape as the team.
 */
const PERSON: TextSpec[] = [['subtitle', 'Position', 'Cheo', 'both'], BODY, ['title', 'Name', 'Jina'], PICTURE];

/**
 * Questions and answers are stored under title and body like the other lists, with just the labels
 * changed, so the dialog can treat the lists alike.
 */
const LIST_FIELDS: Record<ListKey, TextSpec[]> = {
  practiceAreas: [TITLE, BODY, PICTURE],
  services: [TITLE, BODY, PICTURE],
  team: PERSON,
  testimonials: PERSON,
  faqs: [
    ['title', 'Question', 'Swali', 'both'],
    ['body', 'Answer', 'Jibu', 'long'],
  ],
};

/**
 * Edits one content list in a dialog. The form starts from the entries in the editor, and adding
 * or changing one touches the form's values alone, so closing without submitting leaves the editor
 * as it was.
 */
function openListModal(key: ListKey) {
  return openFormDialog<{ entries: Texts[] }, unknown>({
    size: 'large',
    columns: 1,
    title: listNames.label(key),
    submitLabel: lang('Done', 'Tayari'),
    initial: { entries: editor.value[key] },
    // No request is made: the edit is wrapped as a success so the dialog can close. It replaces
    // the whole list under this key, for instance all of faqs, and leaves the other lists alone.
    submit: ({ entries }) => succeed(edit({ [key]: entries })),
    // An added entry starts with an empty title, so it is headed "New entry" until something is
    // typed there.
    body: ({ values: { entries }, set }) => (
      <>
        <Entries
          entries={entries}
          onChange={(next) => set({ entries: next })}
          title={({ title }) => title || lang('New entry', 'Kipengele kipya')}
        >
          {(entry, change) => <TextFields specs={LIST_FIELDS[key]} record={entry} onChange={change} />}
        </Entries>
        <AddButton label={WORDS.add()} run={() => set({ entries: [...entries, { title: '' }] })} />
      </>
    ),
  });
}

/**
 * Passes edit straight through as the handler, so a changed tagline arrives as a partial update
 * and the remaining fields stay.
 */
function Identity() {
  return <TextFields specs={IDENTITY} record={editor.value} onChange={edit} />;
}

function SocialLinks() {
  const platform = lang('Platform', 'Mtandao');
  return (
    <RowsField
      field={editorFields.socialLinks}
      aria-label={lang('Social links', 'Mitandao ya kijamii')}
      hint={lang('Platform + URL for the footer.', 'Mtandao na kiungo, kwa sehemu ya chini ya tovuti.')}
      addLabel={lang('Add social link', 'Ongeza kiungo')}
      newRow={() => ({ platform: '', url: '' })}
      columns={[
        {
          header: platform,
          // The inputs are named by aria-label because their visible label is the column header.
          cell: (row) => (
            <TextField aria-label={platform} field={row.platform} placeholder="instagram / facebook / linkedin" />
          ),
        },
        { header: 'URL', cell: (row) => <TextField aria-label="URL" field={row.url} placeholder="https://…" /> },
      ]}
    />
  );
}

/**
 * Edits menu names and flags in place, without the page dialog. Stored values are spread after the
 * fallbacks: a page titled "About us" with no navLabel shows "About us" in the input, while one
 * with navLabel "About" shows that. The fallback is for display and is not stored by itself.
 */
function HeaderNavigation() {
  return (
    <Entries keepsAll entries={editorFields.pages.value} onChange={(pages) => edit({ pages })} title={pageLabel}>
      {(page, change) => (
        <>
          <TextFields
            specs={[NAV_LABEL]}
            record={{ navLabel: page.title, navLabelSw: page.titleSw, ...page }}
            onChange={change}
          />
          <PageFlags page={page} onChange={change} />
        </>
      )}
    </Entries>
  );
}

/**
 * The editor's pages are read again after the answer, so edits made while the question was open
 * aren't lost. The page is matched by object identity, so the caller must pass the very object
 * held in the list, not a copy; if that object has since been replaced, nothing is removed.
 */
async function removePage(page: SitePage): Promise<void> {
  const name = pageLabel(page);
  const question = lang(
    `Remove the page “${name}”? Its text goes too.`,
    `Ondoa ukurasa “${name}”? Maandishi yake yataondoka pia.`,
  );
  if (await vxConfirm(question, { danger: true, okText: WORDS.remove() }))
    edit({ pages: editor.value.pages.filter((kept) => kept !== page) });
}

/**
 * Editing passes the id rather than the page, so openPage looks up the current version when it
 * opens. Calling it without an id starts a new page.
 */
function Pages() {
  const pages = editorFields.pages.value;
  return (
    <>
      <ShortList most={pages.length} empty={lang('No pages yet.', 'Bado hakuna kurasa.')}>
        {pages.map((page) => (
          <Item
            key={pageIdOf(page)}
            title={pageLabel(page)}
            detail={`/${page.slug ?? ''}`}
            trailing={
              <ActionButtons
                inline={1}
                actions={[
                  { label: WORDS.edit(), run: () => void openPage(pageIdOf(page)) },
                  { label: WORDS.remove(), danger: true, run: () => removePage(page) },
                ]}
              />
            }
          />
        ))}
      </ShortList>
      <AddButton label={lang('Add page', 'Ongeza ukurasa')} run={() => void openPage()} />
    </>
  );
}

/**
 * Follows the order of LIST_KEYS and shows the current length beside each name, such as "Team ·
 * 4", so submitting the dialog updates the count.
 */
function Libraries() {
  return (
    <ItemList>
      {LIST_KEYS.map((key) => (
        <Item
          key={key}
          title={`${listNames.label(key)} · ${editorFields[key].value.length}`}
          trailing={<ActionButtons actions={[{ label: WORDS.edit(), run: () => void openListModal(key) }]} />}
        />
      ))}
    </ItemList>
  );
}

/**
 * Colours bind to their own fields, while the pictures go through the same specs and edit handler
 * as the identity texts.
 */
function Brand() {
  return (
    <>
      <FormGrid>
        <ColourField field={editorFields.primaryColor} label={lang('Primary colour', 'Rangi kuu')} />
        <ColourField field={editorFields.secondaryColor} label={lang('Secondary colour', 'Rangi ya pili')} />
        <ColourField field={editorFields.accentColor} label={lang('Accent colour', 'Rangi ya msisitizo')} />
        <ColourField field={editorFields.backgroundColor} label={lang('Background', 'Mandharinyuma')} />
      </FormGrid>
      <TextFields specs={BRAND_PICTURES} record={editor.value} onChange={edit} />
    </>
  );
}

/**
 * The fold captions read live values, so the firm name, the page count and the web name stay
 * visible beside their titles and follow each edit.
 */
export function EditGroups() {
  return (
    <>
      <Fold title={lang('Identity', 'Utambulisho')} meta={editorFields.firmName.value}>
        <Identity />
      </Fold>
      <Fold title={lang('Pages', 'Kurasa')} meta={String(editorFields.pages.value.length)}>
        <Pages />
      </Fold>
      <Fold title={lang('Header navigation', 'Menyu ya juu')}>
        <HeaderNavigation />
      </Fold>
      <Fold title={lang('Content libraries', 'Maktaba za maudhui')}>
        <Libraries />
      </Fold>
      <Fold title={lang('Social links', 'Mitandao ya kijamii')}>
        <SocialLinks />
      </Fold>
      <Fold title={lang('Colours and logo', 'Rangi na nembo')}>
        <Brand />
      </Fold>
      <Fold title={lang('Address and domain', 'Anwani na kikoa')} meta={domainFields.slug.value}>
        <FormGrid>
          <AddressFields fields={domainFields} />
        </FormGrid>
      </Fold>
    </>
  );
}
