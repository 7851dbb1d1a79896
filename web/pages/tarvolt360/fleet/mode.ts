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
import type { FormKind } from '#contract/fleet/record-types.ts';
import { WORDS, word } from '#ui/common-words.ts';
import type { FleetMode } from '../frame/fleet-mode.ts';

function form(kind: FormKind, english: string, swahili: string, icon: typeof Truck, section?: string) {
  return { kind, label: word(english, swahili), icon, ...(section && { section }) };
}

export const mode: FleetMode = {
  id: 'fleet',
  sections: [
    {
      id: 'overview',
      aliases: ['dashboard'],
      label: WORDS.overview,
      icon: LayoutDashboard,
      group: word('Operations', 'Uendeshaji'),
      // What the overviews of the other modes read too: the page may open on one of them.
      firstReads: [
        '/tarvolt360/vehicles',
        '/tarvolt360/maintenance-records',
        '/tarvolt360/work-orders',
        '/tarvolt360/vehicle-defects',
        '/tarvolt360/compliance-documents',
      ],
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
      firstReads: ['/tarvolt360/trips', '/tarvolt360/vehicles'],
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
      group: word('Workshop', 'Karakana'),
      view: () => import('./workshop/maintenance.tsx'),
      earlyReads: [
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
    { id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./reports/fleet-report.tsx') },
  ],
  creates: [
    {
      heading: word('Operations', 'Uendeshaji'),
      forms: [
        form('trip', 'Trip', 'Safari', Route, 'trips'),
        form('vehicle', 'Vehicle', 'Gari', Truck, 'vehicles'),
        form('fuel', 'Fuel log', 'Mafuta', Fuel, 'fuel'),
        form('vehicleExpense', 'Vehicle expense', 'Gharama ya gari', Wrench),
        form('pod', 'Proof of delivery', 'Uthibitisho wa kufikisha', ClipboardCheck),
        form('driverFloat', 'Float / COD', 'Fedha za dereva / COD', Send, 'dispatch'),
        form('geofence', 'Geofence', 'Mpaka wa eneo', MapPinned, 'tracking'),
        form('vehicleDiagnostic', 'OBD fault', 'Hitilafu ya OBD', MapPinned),
      ],
    },
    {
      heading: word('Fuel', 'Mafuta'),
      forms: [
        form('fuelTankIssue', 'Issue from tank', 'Toa kutoka tanki', Fuel),
        form('fuelTankPurchase', 'Tank purchase', 'Ununuzi wa tanki', Fuel),
        form('fuelTank', 'Fuel tank', 'Tanki la mafuta', Fuel),
        form('fuelAnomaly', 'Fuel anomaly', 'Hitilafu ya mafuta', Fuel),
      ],
    },
    {
      heading: word('Drivers', 'Madereva'),
      forms: [
        form('driver', 'Driver', 'Dereva', IdCard, 'drivers'),
        form('driverLog', 'Log entry', 'Saa za kazi', BookOpen, 'logbook'),
        form('driverScorecard', 'Scorecard', 'Alama za dereva', IdCard),
        form('driverEvent', 'Driver event', 'Tukio la dereva', IdCard),
      ],
    },
    {
      heading: word('Workshop', 'Karakana'),
      forms: [
        form('maintenance', 'Maintenance', 'Matengenezo', Wrench, 'maintenance'),
        form('workOrder', 'Work order', 'Agizo la kazi', Wrench),
        form('maintenanceSchedule', 'Service schedule', 'Ratiba ya huduma', Wrench),
        form('inspection', 'Inspection', 'Ukaguzi', ClipboardCheck, 'inspections'),
        form('vehicleDefect', 'Defect', 'Kasoro', ClipboardCheck),
        form('partsUsage', 'Parts used', 'Vipuri', Package, 'parts'),
        form('tyreRecord', 'Tyre', 'Tairi', Package),
      ],
    },
    {
      heading: word('Compliance', 'Uzingatiaji'),
      forms: [
        form('compliance', 'Compliance document', 'Hati ya kisheria', ShieldCheck, 'compliance'),
        form('incident', 'Incident', 'Ajali au tukio', ShieldCheck),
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
  phoneHome: () => import('./overview/fleet-figures.ts'),
};
