/*
 * Shows the hiring library, with one tab for each kind of record and the chosen kind drawn as
 * cards. View keeps the chosen key in a signal and hands the matching section to Shelf, which
 * keeps the list fresh, builds cards from the section's functions and runs the copy request. An
 * empty list offers the job wizard instead, since these records come about while a job is built.
 */
import { signal } from '@preact/signals';
import { Copy, Pencil } from 'lucide-preact';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { openJobWizard } from '../jobs/new-job-action.ts';
import { findJob } from '../recruiting-records.ts';
import { openFormEditor } from './form-editor.tsx';
import { FORMS, PIPELINES, SCORECARDS, type LibrarySection } from './library-sections.ts';
import '../record-cards.css';

/**
 * Holds a section key at module level, so the last tab is still chosen on return to the page. It
 * starts on the forms.
 */
const shownSection = signal(FORMS.key);

interface ShelfProps<Entry> {
  section: LibrarySection<Entry>;
  /**
   * Left out where a kind of record has no editor here; its cards then offer copying alone.
   */
  onEdit?: (id: string) => unknown;
}

/**
 * The bound asks for no more than an optional requisitionId, which lets a card name the job its
 * record belongs to, if there is one.
 */
function Shelf<Entry extends { requisitionId?: string }>({ section, onEdit }: ShelfProps<Entry>) {
  useFresh(section.entries);
  const words = section.words();

  const duplicate = (id: string) =>
    runRequest({
      // Both the read and the create run inside this one request, so a failure in either shows the
      // same message.
      request: () => section.duplicate(id),
      success: words.duplicated,
      failure: lang('Could not duplicate', 'Imeshindwa kunakili'),
    });

  function drawCard(entry: Entry) {
    const { id, title, detail, tag } = section.card(entry);
    // Without onEdit the first place holds undefined and not an action, so ActionButtons has to
    // accept gaps in the list.
    const actions = [
      onEdit && { label: WORDS.edit(), icon: Pencil, run: () => onEdit(id) },
      { label: lang('Duplicate', 'Nakili'), icon: Copy, run: () => duplicate(id) },
    ];
    return (
      <article key={id} class="card hiring-card" aria-label={title}>
        <Row justify="between">
          <IconBox icon={section.icon} tone={section.tone} />
          <Badge tone={tag.tone}>{tag.label}</Badge>
        </Row>
        <div>
          <h2>{title}</h2>
          <p class="muted">{dotted(detail, findJob(entry.requisitionId)?.title)}</p>
        </div>
        <Row class="hiring-card-foot">
          <ActionButtons actions={actions} />
        </Row>
      </article>
    );
  }

  const createJob = (
    <Button variant="primary" onClick={() => openJobWizard()}>
      {lang('Create Job', 'Unda Kazi')}
    </Button>
  );
  return (
    <Loaded resource={section.entries}>
      {(all) =>
        all.length > 0 ? (
          <div id="hr-lib-body" class="hiring-cards">
            {all.map(drawCard)}
          </div>
        ) : (
          <EmptyState icon={section.icon} title={words.none} action={createJob}>
            {words.hint}
          </EmptyState>
        )
      }
    </Loaded>
  );
}

export function View() {
  // The sections are drawn by separate conditions below because their row types differ, and
  // because the forms alone are given an editor.
  const shown = shownSection.value;
  return (
    <Screen id="rec-view-forms" title={lang('Forms', 'Fomu')}>
      <Tabs
        id="hr-lib-sec-tabs"
        label={lang('Library', 'Maktaba')}
        options={[FORMS, PIPELINES, SCORECARDS].map(({ key, words }) => ({ value: key, label: words().tab }))}
        value={shown}
        onChange={(key) => (shownSection.value = key)}
      />
      {shown === FORMS.key && <Shelf section={FORMS} onEdit={openFormEditor} />}
      {shown === PIPELINES.key && <Shelf section={PIPELINES} />}
      {shown === SCORECARDS.key && <Shelf section={SCORECARDS} />}
    </Screen>
  );
}
