/*
 * Shows the screen where departments and job titles are managed, as two cards side by side. Each
 * card pairs a quick-add box, which needs only a name, with a list whose rows can be edited or
 * deleted through catalogue-actions. Department rows also draw on the employees list for their
 * headcount and the name of their head. Clicking such a row lists its staff.
 */
import type { Department } from '#contract/hr-payroll/department.ts';
import { isSameName } from '#contract/name-key.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { departments, employees, findEmployee, jobTitles } from '#features/hr/people.ts';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import {
  deleteDepartmentRec,
  deleteJobTitleRec,
  jobTitleAdded,
  openDepartmentEditor,
  openJobTitleEditor,
} from './catalogue-actions.tsx';
import { showDepartmentStaff } from './department-staff.tsx';
import { QuickAdd } from './quick-add.tsx';

/**
 * Both kinds of row share this menu; the handlers decide which record is touched.
 */
function EditAndDelete({ onEdit, onDelete }: { onEdit: () => unknown; onDelete: () => unknown }) {
  const actions = [
    { label: WORDS.edit(), run: onEdit },
    { label: WORDS.delete(), danger: true, run: onDelete },
  ];
  return <Menu variant="ghost" size="small" actions={actions} />;
}

/** Saving sends every field, so it starts from what colleagues have written since the list was read. */
async function editDepartment({ departmentId }: Department) {
  // A falsy result means there is nothing to go on with, so it ends silently. A reload that failed
  // is reported, and the editor stays closed so that old values are not saved over newer ones.
  const fresh = await forDialog(departments.reload({ quietly: true }));
  if (!fresh) return;
  if (!fresh.ok) return toast(failureText(fresh), 'error');
  // Looked up by id, since a colleague may have renamed the department in the meantime. If it was
  // deleted there is no match, and a message appears instead of the editor.
  const current = fresh.data.find((other) => other.departmentId === departmentId);
  if (current) void openDepartmentEditor(current);
  else toast(lang('Department not found', 'Idara haikupatikana'), 'error');
}

function DepartmentItem({ department }: { department: Department }) {
  const { name, code, costCenter, headEmployeeId, description } = department;
  // Employees are matched by name, not by id. The count is undefined until the employees have
  // loaded, which shows a dash in the badge; a loaded list without a match gives a real 0.
  const headcount = employees.data?.filter((employee) => isSameName(employee.department, name)).length;
  // Facts that do not apply end up false, empty or undefined. A headcount of 1 takes the singular
  // wording, while 0 or 3 goes through the counted one, and an unknown count matches neither. A
  // head who is not found among the employees is shown by id.
  const facts = [
    headcount === 1 && lang('1 employee', 'Mfanyakazi 1'),
    headcount !== 1 && headcount !== undefined && lang(counted(headcount, 'employee'), `Wafanyakazi ${headcount}`),
    headEmployeeId && lang('Head: ', 'Mkuu: ') + (findEmployee(headEmployeeId)?.fullName ?? headEmployeeId),
    costCenter && `CC ${costCenter}`,
  ];
  return (
    <Item
      title={code ? `${name} (${code})` : name}
      onClick={() => void showDepartmentStaff(name)}
      leading={<Badge tone="accent">{headcount ?? '—'}</Badge>}
      detail={
        <>
          <div>{dotted(...facts)}</div>
          {description}
        </>
      }
      trailing={
        <EditAndDelete onEdit={() => editDepartment(department)} onDelete={() => deleteDepartmentRec(department)} />
      }
    />
  );
}

/**
 * The quick-add box stands outside Loaded, so it does not depend on the list having been read. It
 * gets the same departments resource, which it uses to spot names already taken.
 */
function DepartmentsCard() {
  const words = {
    prompt: lang('Enter a department name', 'Andika jina la idara'),
    taken: lang('Department already exists', 'Idara hii tayari ipo'),
    failure: lang('Could not add department', 'Imeshindwa kuongeza idara'),
    // A function, because the name is known only once it has been saved; the other words are fixed
    // for each render.
    added: (name: string) => lang(`Department "${name}" added`, `Idara "${name}" imeongezwa`),
  };
  return (
    <Card id="deptManagedContainer" title={lang('All departments', 'Idara zote')}>
      <QuickAdd id="newDeptInput" address="POST /hr-payroll/departments" catalogue={departments} words={words} />
      <Loaded resource={departments}>
        {(all) =>
          all.length === 0 ? (
            <EmptyState compact>
              {lang(
                'No departments yet. Add one to organise employees and requisitions.',
                'Bado hakuna idara. Ongeza moja ili kupanga wafanyakazi na maombi ya ajira.',
              )}
            </EmptyState>
          ) : (
            <ItemList>
              {all.map((department) => (
                <DepartmentItem key={department.departmentId} department={department} />
              ))}
            </ItemList>
          )
        }
      </Loaded>
    </Card>
  );
}

/**
 * Editing a title opens straight from the listed record, without the reload that editDepartment
 * does first: the name is the only field sent, so there are no other fields to overwrite.
 */
function JobTitlesCard() {
  const words = {
    prompt: lang('Enter a job title', 'Andika cheo'),
    taken: lang('Job title already exists', 'Cheo hiki tayari kipo'),
    failure: lang('Could not add job title', 'Imeshindwa kuongeza cheo'),
    added: jobTitleAdded,
  };
  return (
    <Card title={lang('Job titles', 'Vyeo')}>
      <QuickAdd id="newJobTitleInput" address="POST /hr-payroll/job-titles" catalogue={jobTitles} words={words} />
      <Loaded resource={jobTitles}>
        {(all) =>
          all.length === 0 ? (
            <EmptyState compact>{lang('No job titles yet.', 'Bado hakuna vyeo.')}</EmptyState>
          ) : (
            <ItemList>
              {all.map((title) => (
                <Item
                  key={title.jobTitleId}
                  title={title.name}
                  trailing={
                    <EditAndDelete
                      onEdit={() => void openJobTitleEditor(title)}
                      onDelete={() => deleteJobTitleRec(title)}
                    />
                  }
                />
              ))}
            </ItemList>
          )
        }
      </Loaded>
    </Card>
  );
}

/**
 * Both lists are asked for afresh by the screen itself, so the cards only read them. The editors
 * are called here without a record, which puts them in creating mode; the rows pass one to edit
 * it.
 */
export function View() {
  useFresh(departments);
  useFresh(jobTitles);
  return (
    <Screen
      id="tab-departments"
      title={lang('Departments', 'Idara')}
      mainAction={{ label: lang('New Department', 'Idara Mpya'), run: () => void openDepartmentEditor() }}
      moreActions={[{ label: lang('New Job Title', 'Cheo Kipya'), run: () => void openJobTitleEditor() }]}
    >
      <Grid columns="main-side" align="start">
        <DepartmentsCard />
        <JobTitlesCard />
      </Grid>
    </Screen>
  );
}
