/*
 * Shows the projects as a searchable table that can be filtered by status, and leads from there to
 * creating, opening or editing one. The rows come from the shared labour data, so no request is
 * made here.
 */
import type { FarmProject } from '#contract/farming/labour/projects.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { addAction, editAction } from '../../manage/actions.ts';
import { forFarmDialog, withFarms } from '../../manage/open.ts';
import { FARM_WORDS } from '../../manage/terms.ts';
import { projects } from '../labour-data.ts';
import { LABOUR_WORDS } from '../labour-terms.ts';
import { openNewProject } from '../open.ts';
import { PROJECT_WORDS, projectStatuses, stageLabel } from './project-terms.ts';

/**
 * The drawer and the edit form are imported only on a click, which keeps their code out of the
 * first load of this list. Both go through forFarmDialog and withFarms before the imported
 * module's function is called. The drawer gets just the id and loads its own detail, while the
 * form gets the project of the row. Search covers the name, code, crop and season, so a variety or
 * plot label is not matched. Acres and budget are the columns with a total, and acres is marked as
 * hidden on phones.
 */
export function View() {
  return (
    <Screen
      id="cf-tab-projects"
      title={lang('Projects', 'Miradi')}
      mainAction={addAction(LABOUR_WORDS.project(), openNewProject)}
    >
      <RecordList<FarmProject>
        source={projects}
        rowKey={({ projectId }) => projectId}
        searchText={({ name, code, cropName, seasonLabel }) => [name, code, cropName, seasonLabel]}
        filters={[statusFilter(projectStatuses.options())]}
        columns={[
          textColumn(LABOUR_WORDS.project(), (project) => project.name, {
            strong: true,
            detail: ({ code, seasonLabel }) => dotted(code, seasonLabel),
          }),
          textColumn(PROJECT_WORDS.crop(), (project) => project.cropName),
          textColumn(PROJECT_WORDS.stage(), (project) => stageLabel(project.currentStage)),
          numberColumn(FARM_WORDS.acres(), (project) => project.areaAcres, { total: true, phone: 'hidden' }),
          amountColumn(PROJECT_WORDS.budget(), (project) => project.budgetTzs, { total: true }),
          badgeColumn(WORDS.status(), (project) => projectStatuses.look(project.status)),
        ]}
        onRowClick={({ projectId }) =>
          withFarms(forFarmDialog(import('./project-drawer.tsx')), (drawer) => drawer.openProjectDrawer(projectId))
        }
        rowActions={(project) => [
          editAction(() =>
            withFarms(forFarmDialog(import('./project-dialog.tsx')), (form) => form.openProjectDialog(project)),
          ),
        ]}
        empty={lang(
          'No projects yet. A project follows one crop through one season.',
          'Bado hakuna miradi. Mradi hufuatilia zao moja kwa msimu mmoja.',
        )}
      />
    </Screen>
  );
}
