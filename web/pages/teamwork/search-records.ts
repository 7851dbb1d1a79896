/*
 * Answers a search on the teamwork page with matching tasks and projects, asked for side by side
 * and returned as one list, tasks first.
 */
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { chooseSection } from '#shell/sections/section-navigation.ts';
import { projectList, selectProject } from './projects/project-data.ts';
import { searchTasks } from './tasks/page-object.ts';

/**
 * Unwraps the project reply into the plain list that the search wants; a reply without projects
 * counts as an empty one.
 */
const listedProjects = { load: async () => mapResult(await projectList.load(), ({ projects = [] }) => projects) };

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  const hits = await Promise.all([
    searchTasks(query),
    searchList(query, {
      list: listedProjects,
      badge: () => lang('Project', 'Mradi'),
      texts: ({ name, clientName }) => [name, clientName],
      open({ projectId }) {
        // Selected before the section is chosen, so that the overview opens on this project.
        selectProject(projectId);
        return chooseSection('overview', 'projects');
      },
    }),
  ]);
  return hits.flat();
}
