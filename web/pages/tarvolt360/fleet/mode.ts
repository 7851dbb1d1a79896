/*
 * Declares the fleet mode as one constant object: its sections, the record forms it can create,
 * its settings groups and the record types its search covers. Nothing is fetched or drawn here;
 * screens and the phone home figures sit behind functions that import them on demand. The parts
 * are tied together by plain strings: a section id is the name that the last argument of form
 * refers to, and firstReads holds request paths. Labels are handed over uncalled, so the language
 * can be settled when they are shown and not when the module loads.
 */
import {
  Bell,
  BookOpen,
  ChartColumn,
  ClipboardCheck,
  Fuel,
  IdCard,
  LayoutDashboard,
  MapPinned,
  Package,
  Route,
  Send,
  ShieldCheck,
  Truck,
  Wrench,
} from 'lucide-preact';
import { WORDS, word } from '#ui/common-words.ts';
import { type FleetMode, form } from '../frame/fleet-mode.ts';
import { may } from '../register/records.ts';

/**
 * Shared by a section group and a heading among the creates, so the menu and the create list use
 * the same wording.
 */
const OPERATIONS = word('Operations', 'Uendeshaji');
const WORKSHOP = word('Workshop', 'Karakana');

/**
 * The order of the sections carries meaning. A group stands only on overview, drivers, maintenance
 * and compliance, and the sections after each of these name none, so moving one of the four also
 * changes which neighbours follow its group. When a section id is renamed, the forms below that
 * name it have to follow: 'trips', for instance, is both a section id and the last argument of the
 * trip form. Forms without that argument, such as vehicleExpense, are tied to no section here.
 */
export const mode: FleetMode = {
  id: 'fleet',
  sections: [
    {
      id: 'overview',
      aliases: ['dashboard'],
      label: WORDS.overview,
      icon: LayoutDashboard,
      group: OPERATIONS,
      // What the overviews of the other modes read too: the page may open on one of them.
      firstReads: [
        '/tarvolt360/vehicles',
        '/tarvolt360/maintenance-records',
        '/tarvolt360/work-orders',
        '/tarvolt360/vehicle-defects',
        '/tarvolt360/compliance-documents',
      ],
      // A dynamic import inside a function: the screen's code is requested when view is called,
      // and loading this declaration doesn't pull in the screens. A static import at the top would
      // undo that.
      view: () => import('./overview/overview.tsx'),
    },
    {
      id: 'vehicles',
      label: word('Vehicles', 'Magari'),
      icon: Truck,
      createAction: 'new-vehicle',
      view: () => import('./vehicles/vehicle-list.tsx'),
    },
    {
      id: 'trips',
      label: word('Trips', 'Safari'),
      icon: Route,
      createAction: 'new-trip',
      isMainList: true,
      firstReads: ['/tarvolt360/trips', '/tarvolt360/vehicles'],
      // The one section marked isMainList. Its firstReads has vehicles beside trips.
      view: () => import('./trips/trip-list.tsx'),
    },
    {
      id: 'dispatch',
      label: word('Dispatch', 'Upangaji'),
      icon: Send,
      view: () => import('./trips/dispatch-board.tsx'),
    },
    {
      id: 'tracking',
      label: word('Live tracking', 'Ufuatiliaji'),
      icon: MapPinned,
      view: () => import('./tracking/live-tracking.tsx'),
    },
    { id: 'fuel', label: word('Fuel', 'Mafuta'), icon: Fuel, view: () => import('./fuel/fuel-screen.tsx') },
    {
      id: 'drivers',
      label: word('Drivers', 'Madereva'),
      icon: IdCard,
      group: word('People', 'Watu'),
      // Opens the People group; logbook comes next without a group of its own.
      view: () => import('./drivers/driver-lists.tsx'),
    },
    {
      id: 'logbook',
      label: word('Logbook', 'Daftari la saa'),
      icon: BookOpen,
      view: () => import('./drivers/logbook.tsx'),
    },
    {
      id: 'maintenance',
      label: word('Maintenance', 'Matengenezo'),
      icon: Wrench,
      group: WORKSHOP,
      // This section reads widest at the start: six paths, with trips and fuel logs beside the
      // workshop's own records.
      view: () => import('./workshop/maintenance.tsx'),
      firstReads: [
        '/tarvolt360/maintenance-records',
        '/tarvolt360/vehicles',
        '/tarvolt360/work-orders',
        '/tarvolt360/maintenance-schedules',
        '/tarvolt360/trips',
        '/tarvolt360/fuel-logs',
      ],
    },
    {
      id: 'inspections',
      label: word('Inspections', 'Ukaguzi'),
      icon: ClipboardCheck,
      view: () => import('./workshop/inspections.tsx'),
    },
    {
      id: 'parts',
      label: word('Parts & tyres', 'Vipuri na matairi'),
      icon: Package,
      view: () => import('./workshop/parts-and-tyres.tsx'),
    },
    {
      id: 'compliance',
      label: word('Compliance', 'Uzingatiaji'),
      icon: ShieldCheck,
      group: word('Oversight', 'Usimamizi'),
      view: () => import('./compliance/compliance.tsx'),
    },
    {
      id: 'reports',
      label: WORDS.reports,
      icon: ChartColumn,
      // Asked through a function, so the permission is looked up when visible is called. Calling
      // may directly would fix the answer at module load. No other section here sets a condition.
      visible: () => may('reports.view'),
      view: () => import('./reports/fleet-report.tsx'),
    },
  ],
  creates: [
    {
      heading: OPERATIONS,
      forms: [
        form('trip', word('Trip', 'Safari'), Route, 'trips'),
        form('vehicle', word('Vehicle', 'Gari'), Truck, 'vehicles'),
        form('fuel', word('Fuel log', 'Mafuta'), Fuel, 'fuel'),
        form('vehicleExpense', word('Vehicle expense', 'Gharama ya gari'), Wrench),
        form('pod', word('Proof of delivery', 'Uthibitisho wa kufikisha'), ClipboardCheck),
        form('driverFloat', word('Float / COD', 'Fedha za dereva / COD'), Send, 'dispatch'),
        form('geofence', word('Geofence', 'Mpaka wa eneo'), MapPinned, 'tracking'),
        form('vehicleDiagnostic', word('OBD fault', 'Hitilafu ya OBD'), MapPinned),
      ],
    },
    {
      heading: word('Fuel', 'Mafuta'),
      forms: [
        form('fuelTankIssue', word('Issue from tank', 'Toa kutoka tanki'), Fuel),
        form('fuelTankPurchase', word('Tank purchase', 'Ununuzi wa tanki'), Fuel),
        form('fuelTank', word('Fuel tank', 'Tanki la mafuta'), Fuel),
        form('fuelAnomaly', word('Fuel anomaly', 'Hitilafu ya mafuta'), Fuel),
      ],
    },
    {
      heading: word('Drivers', 'Madereva'),
      forms: [
        form('driver', word('Driver', 'Dereva'), IdCard, 'drivers'),
        form('driverLog', word('Log entry', 'Saa za kazi'), BookOpen, 'logbook'),
        form('driverScorecard', word('Scorecard', 'Alama za dereva'), IdCard),
        form('driverEvent', word('Driver event', 'Tukio la dereva'), IdCard),
      ],
    },
    {
      heading: WORKSHOP,
      forms: [
        form('maintenance', word('Maintenance', 'Matengenezo'), Wrench, 'maintenance'),
        form('workOrder', word('Work order', 'Agizo la kazi'), Wrench),
        form('maintenanceSchedule', word('Service schedule', 'Ratiba ya huduma'), Wrench),
        form('inspection', word('Inspection', 'Ukaguzi'), ClipboardCheck, 'inspections'),
        form('vehicleDefect', word('Defect', 'Kasoro'), ClipboardCheck),
        form('partsUsage', word('Parts used', 'Vipuri'), Package, 'parts'),
        form('tyreRecord', word('Tyre', 'Tairi'), Package),
      ],
    },
    {
      heading: word('Compliance', 'Uzingatiaji'),
      forms: [
        form('compliance', word('Compliance document', 'Hati ya kisheria'), ShieldCheck, 'compliance'),
        form('incident', word('Incident', 'Ajali au tukio'), ShieldCheck),
      ],
    },
  ],
  settings: [
    { id: 'g0', label: word('Maintenance', 'Matengenezo'), icon: Wrench },
    { id: 'g1', label: word('Driver performance', 'Utendaji wa madereva'), icon: IdCard },
    { id: 'g2', label: word('Documents & reminders', 'Hati na vikumbusho'), icon: Bell },
    { id: 'g3', label: word('GPS tracking', 'Ufuatiliaji wa GPS'), icon: MapPinned },
  ],
  searched: ['vehicle', 'trip', 'driver', 'work_order', 'fuel_tank', 'maintenance'],
  // Points at the module with the figures alone, which imports no screen components at run time,
  // so it can be loaded without the overview screen.
  phoneHome: () => import('./overview/fleet-figures.ts'),
};
