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
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { FleetMode } from '../frame/fleet-mode.ts';

const words = (english: string, swahili: string) => () => lang(english, swahili);

function form(kind: FormKind, english: string, swahili: string, icon: typeof Truck, section?: string) {
  return { kind, label: words(english, swahili), icon, ...(section && { section }) };
}

export const mode: FleetMode = {
  id: 'fleet',
  sections: [
    {
      id: 'overview',
      aliases: ['dashboard'],
      label: WORDS.overview,
      icon: LayoutDashboard,
      group: words('Operations', 'Uendeshaji'),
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
      label: words('Vehicles', 'Magari'),
      icon: Truck,
      createAction: 'new-vehicle',
      view: () => import('./vehicles/vehicle-list.tsx'),
    },
    {
      id: 'trips',
      label: words('Trips', 'Safari'),
      icon: Route,
      createAction: 'new-trip',
      firstReads: ['/tarvolt360/trips', '/tarvolt360/vehicles'],
      view: () => import('./trips/trip-list.tsx'),
    },
    {
      id: 'dispatch',
      label: words('Dispatch', 'Upangaji'),
      icon: Send,
      view: () => import('./trips/dispatch-board.tsx'),
    },
    {
      id: 'tracking',
      label: words('Live tracking', 'Ufuatiliaji'),
      icon: MapPinned,
      view: () => import('./tracking/live-tracking.tsx'),
    },
    { id: 'fuel', label: words('Fuel', 'Mafuta'), icon: Fuel, view: () => import('./fuel/fuel-screen.tsx') },
    {
      id: 'drivers',
      label: words('Drivers', 'Madereva'),
      icon: IdCard,
      group: words('People', 'Watu'),
      view: () => import('./drivers/driver-lists.tsx'),
    },
    {
      id: 'logbook',
      label: words('Logbook', 'Daftari la saa'),
      icon: BookOpen,
      view: () => import('./drivers/logbook.tsx'),
    },
    {
      id: 'maintenance',
      label: words('Maintenance', 'Matengenezo'),
      icon: Wrench,
      group: words('Workshop', 'Karakana'),
      view: () => import('./workshop/maintenance.tsx'),
    },
    {
      id: 'inspections',
      label: words('Inspections', 'Ukaguzi'),
      icon: ClipboardCheck,
      view: () => import('./workshop/inspections.tsx'),
    },
    {
      id: 'parts',
      label: words('Parts & tyres', 'Vipuri na matairi'),
      icon: Package,
      view: () => import('./workshop/parts-and-tyres.tsx'),
    },
    {
      id: 'compliance',
      label: words('Compliance', 'Uzingatiaji'),
      icon: ShieldCheck,
      group: words('Oversight', 'Usimamizi'),
      view: () => import('./compliance/compliance.tsx'),
    },
    { id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./reports/fleet-report.tsx') },
  ],
  creates: [
    {
      heading: words('Operations', 'Uendeshaji'),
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
      heading: words('Fuel', 'Mafuta'),
      forms: [
        form('fuelTankIssue', 'Issue from tank', 'Toa kutoka tanki', Fuel),
        form('fuelTankPurchase', 'Tank purchase', 'Ununuzi wa tanki', Fuel),
        form('fuelTank', 'Fuel tank', 'Tanki la mafuta', Fuel),
        form('fuelAnomaly', 'Fuel anomaly', 'Hitilafu ya mafuta', Fuel),
      ],
    },
    {
      heading: words('Drivers', 'Madereva'),
      forms: [
        form('driver', 'Driver', 'Dereva', IdCard, 'drivers'),
        form('driverLog', 'Log entry', 'Saa za kazi', BookOpen, 'logbook'),
        form('driverScorecard', 'Scorecard', 'Alama za dereva', IdCard),
        form('driverEvent', 'Driver event', 'Tukio la dereva', IdCard),
      ],
    },
    {
      heading: words('Workshop', 'Karakana'),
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
      heading: words('Compliance', 'Uzingatiaji'),
      forms: [
        form('compliance', 'Compliance document', 'Hati ya kisheria', ShieldCheck, 'compliance'),
        form('incident', 'Incident', 'Ajali au tukio', ShieldCheck),
      ],
    },
  ],
  settings: [
    { id: 'g0', label: words('Maintenance', 'Matengenezo'), icon: Wrench },
    { id: 'g1', label: words('Driver performance', 'Utendaji wa madereva'), icon: IdCard },
    { id: 'g2', label: words('Documents & reminders', 'Hati na vikumbusho'), icon: Bell },
    { id: 'g3', label: words('GPS tracking', 'Ufuatiliaji wa GPS'), icon: MapPinned },
  ],
  searched: ['vehicle', 'trip', 'driver', 'work_order', 'fuel_tank', 'maintenance'],
  phoneHome: () => import('./overview/fleet-figures.ts'),
};
