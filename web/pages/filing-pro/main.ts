/*
 * Declares the filing module's page to the shell: its sections, the actions that can be started
 * from it, its record search and its phone home screen. The views and dialogs are imported inside
 * functions, so each is fetched when it is called for and not when this module starts. Sections
 * and the phone rail refer to actions by their key, which ties those parts of the declaration
 * together.
 */
import {
  CalendarDays,
  ChartColumn,
  FilePlus,
  FileText,
  FolderOpen,
  History,
  LayoutDashboard,
  ListChecks,
  PenLine,
  Plus,
  Upload,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { FILING_WORDS } from './words.ts';

// The keys under actions are also used as createAction values and in the rail, so renaming one
// means changing those places too. The firstReads of the filings section name both the filings and
// the overdue path, because the merged list is built from the two.
startModulePage({
  module: 'filing-pro',
  sections: [
    {
      id: 'dashboard',
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      firstReads: [
        '/filing-pro/summary?tenantId=:tenant',
        '/accounting/accounts?tenantId=:tenant',
        '/accounting/trial-balance?tenantId=:tenant',
        '/accounting/reports/profit-loss?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:year-12-31T23:59:59.999Z',
        '/accounting/reports/balance-sheet?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:year-12-31T23:59:59.999Z',
        '/filing-pro/filings?tenantId=:tenant',
        '/filing-pro/overdue?tenantId=:tenant',
        '/filing-pro/tasks?tenantId=:tenant',
      ],
      view: () => import('./dashboard/dashboard.tsx'),
    },
    {
      id: 'calendar',
      // Labels are passed as functions, here and for the shared words, so the text is looked up
      // when the label is needed and not fixed while this module loads.
      label: () => lang('Calendar', 'Kalenda'),
      icon: CalendarDays,
      view: () => import('./calendar/compliance-calendar.tsx'),
    },
    {
      id: 'filings',
      label: FILING_WORDS.activeFilings,
      // The tile gets its own shorter wording, apart from the section label for active filings.
      tileLabel: () => lang('Filings', 'Mawasilisho'),
      icon: FolderOpen,
      createAction: 'new-filing',
      isMainList: true,
      firstReads: ['/filing-pro/filings?tenantId=:tenant', '/filing-pro/overdue?tenantId=:tenant'],
      view: () => import('./filings/filing-list.tsx'),
    },
    {
      id: 'tasks',
      label: FILING_WORDS.tasks,
      icon: ListChecks,
      createAction: 'new-task',
      view: () => import('./tasks/task-list.tsx'),
    },
    {
      id: 'history',
      label: () => lang('History', 'Historia'),
      icon: History,
      // This view reads the same filings resource as the filings section, filtered the other way.
      view: () => import('./filings/filing-history.tsx'),
    },
    {
      id: 'documents',
      label: FILING_WORDS.documents,
      icon: FileText,
      aliases: ['letterhead'],
      view: () => import('./documents/document-list.tsx'),
    },
    { id: 'uploaded-docs', label: FILING_WORDS.uploads, icon: Upload, view: () => import('./uploads/upload-list.tsx') },
  ],
  actions: {
    'new-filing': {
      label: FILING_WORDS.newFiling,
      icon: Plus,
      linkable: true,
      // Called without a due date, so the form opens with that field empty. A calendar or other
      // caller with a date goes through addFiling instead.
      run: async () => (await import('./filings/filing-form.tsx')).openFilingForm(),
    },
    'new-task': {
      label: FILING_WORDS.addTask,
      icon: ListChecks,
      linkable: true,
      run: async () => (await import('./tasks/task-dialogs.tsx')).openTaskForm(),
    },
    'smart-create': {
      label: FILING_WORDS.smartCreate,
      icon: PenLine,
      linkable: true,
      // The documents section is shown first, so the dialog opens over the list it belongs to. The
      // rail offers this action under the name Letterhead, and the fixed category matches that
      // use.
      async run() {
        showSection('documents');
        await (await forDialog(import('./documents/smart/smart-dialog.tsx')))?.openSmartCreate('corporate_letters');
      },
    },
    'new-document': {
      label: FILING_WORDS.newDocument,
      icon: FilePlus,
      linkable: true,
      // Switches section before loading the wizard, so the page has already changed while the
      // import is under way.
      async run() {
        showSection('documents');
        await (await import('./documents/wizard/wizard-dialog.tsx')).startWizard();
      },
    },
    'compliance-report': {
      label: FILING_WORDS.complianceReport,
      icon: ChartColumn,
      // Produces a file without opening a screen or a dialog, which is why the rail entry for it
      // sets noPlus.
      run: async () => (await import('./filings/filing-exports.ts')).exportComplianceReport(),
    },
  },
  // The search code, and the document data it imports, are fetched at the first search.
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  phoneHome: {
    // The rail below has its own short labels, while what each entry does comes from the action
    // with the same key.
    load: () => import('./dashboard/home-figures.ts'),
    rail: [
      { action: 'new-filing', label: FILING_WORDS.filing },
      { action: 'new-task', label: () => lang('Task', 'Kazi') },
      { action: 'smart-create', label: () => lang('Letterhead', 'Barua rasmi') },
      { action: 'new-document', label: () => lang('Document', 'Hati') },
      { action: 'compliance-report', label: () => lang('Compliance report', 'Ripoti ya utiifu'), noPlus: true },
    ],
  },
  // Loaded on demand like the views; the module behind it offers some of these same actions under
  // other names.
  published: () => import('./published.ts'),
});
