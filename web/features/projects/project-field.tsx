/*
 * Offers a select that writes a project's id into a form field, and draws nothing while there is
 * no active project answer. It asks on mount and again at each `PROJECTS_CHANGED` event, so a form
 * that is already open picks up new projects.
 */
import { useEffect, useState } from 'preact/hooks';
import { projectName } from '#contract/teamwork/project-name.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { type ProjectAnswer, PROJECTS_CHANGED, VexlaProjects } from './project-source.ts';

/** Tags a record with a project. It stays out of the form until the company has one. */
export function ProjectField({ id, field }: { id: string; field: Field<string | undefined> }) {
  const [answer, setAnswer] = useState<ProjectAnswer>();
  useEffect(() => {
    const ask = () => void VexlaProjects.resolve().then(setAnswer);
    ask();
    addEventListener(PROJECTS_CHANGED, ask);
    // Removal needs the very function that was added, which is why `ask` is a constant inside the
    // effect.
    return () => removeEventListener(PROJECTS_CHANGED, ask);
  }, []);

  if (!answer?.active) return null;
  const projects = answer.projects.map((project) => ({ value: project.projectId, label: projectName(project) }));
  // The empty string stands for no project: an undefined field shows that option, and choosing it
  // writes '' and not undefined.
  return (
    <SelectField<string>
      id={`vxProjectPicker-${id}`}
      label={VexlaProjects.label()}
      options={[{ value: '', label: lang('No project', 'Bila mradi') }, ...projects]}
      value={field.value ?? ''}
      onChange={(projectId) => (field.value = projectId)}
    />
  );
}
