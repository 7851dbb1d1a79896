/*
 * Lays out the document templates page: tabs to choose a type, a form beside a live preview, and a
 * table of what is in use. One editor object, made from the loaded settings, is spread into the
 * form's cards and the preview, so they work on the same unsaved edits. The table is given the
 * saved templates instead. Changing tabs keeps the edits, and the single submit button saves those
 * of all types together.
 */
import { useRef } from 'preact/hooks';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Form } from '#ui/form/form.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { WithSettings } from '../frame/settings-form.tsx';
import { ArtworkCards } from './artwork-cards.tsx';
import { DesignGallery } from './design-gallery.tsx';
import { DOCUMENT_TYPES, type TemplateType, typeLabel } from './document-types.ts';
import { ContentControls, LookControls } from './template-controls.tsx';
import { designOf, isTemplateCustomized, type Templates } from './template-entries.ts';
import { TemplatePreview } from './template-preview.tsx';
import { useTemplateEditor } from './use-template-editor.ts';
import './templates.css';

/**
 * Reads the saved state, so a row does not change while its type is being edited, but after the
 * save.
 */
function Assignments({ saved, onEdit }: { saved: Templates; onEdit: (type: TemplateType) => void }) {
  const usual = lang('Default', 'Chaguo-msingi');
  return (
    <Card flush title={lang('Assignments', 'Violezo vinavyotumika')}>
      <Table<TemplateType>
        cards
        rows={DOCUMENT_TYPES}
        columns={[
          textColumn(lang('Document', 'Hati'), typeLabel, { strong: true }),
          textColumn(lang('Design', 'Muundo'), (type) => designOf(type, saved.perDoc[type]?.template)?.name),
          textColumn(lang('Last saved', 'Ilihifadhiwa'), (type) => saved.perDoc[type]?.updatedAt ?? usual, {
            // Depends on whether the type is customised and not on its date. A type edited before
            // switching tabs is saved without a date: its cell reads as default, yet it is not
            // toned down and its badge says customised.
            tone: (type) => !isTemplateCustomized(saved, type) && 'neutral',
          }),
          badgeColumn(WORDS.status(), (type) =>
            isTemplateCustomized(saved, type)
              ? { label: lang('Customized', 'Imebadilishwa'), tone: 'success' }
              : { label: usual },
          ),
        ]}
        rowActions={(type) => [{ label: WORDS.edit(), run: () => onEdit(type) }]}
      />
    </Card>
  );
}

/**
 * The cards sit inside the form and the preview outside it, because the preview has nothing to
 * submit.
 */
function Editor({ settings }: { settings: TenantSettings }) {
  const editor = useTemplateEditor(settings);
  const top = useRef<HTMLDivElement>(null);

  // The table is below the editor, so opening a type from there also scrolls up to the tabs. A
  // click on a tab needs no scrolling and calls open directly.
  function edit(type: TemplateType) {
    editor.open(type);
    top.current?.scrollIntoView({ behavior: 'smooth', block: 'center' });
  }

  return (
    <>
      <div ref={top}>
        <Tabs
          label={lang('Document type', 'Aina ya hati')}
          options={DOCUMENT_TYPES.map((value) => ({ value, label: typeLabel(value) }))}
          value={editor.type}
          onChange={editor.open}
        />
      </div>
      <div class="template-editor">
        <Form
          form={editor.form}
          columns={1}
          submitLabel={lang('Save template', 'Hifadhi kiolezo')}
          busyLabel={lang('Saving...', 'Inahifadhi...')}
        >
          <DesignGallery {...editor} />
          <LookControls {...editor} />
          <ContentControls {...editor} />
          <ArtworkCards {...editor} />
        </Form>
        <TemplatePreview {...editor} />
      </div>
      <Assignments saved={editor.saved} onEdit={edit} />
    </>
  );
}

/**
 * The editor is created inside the callback because its hook needs the settings as starting
 * values.
 */
export function View() {
  return (
    <Screen
      title={lang('Document Templates', 'Violezo vya Hati')}
      description={lang(
        'How each kind of document looks on paper.',
        'Jinsi kila aina ya hati inavyoonekana ikichapishwa.',
      )}
    >
      <WithSettings afresh>{(settings) => <Editor settings={settings} />}</WithSettings>
    </Screen>
  );
}
