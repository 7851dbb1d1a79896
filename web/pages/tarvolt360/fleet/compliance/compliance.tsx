/*
 * Draws the compliance screen with its three tabs: documents, incidents and an audit pack. View
 * holds the chosen tab, which decides both the content below and what the main button creates. The
 * two registers name their record type and leave the listing to RegisterList. The audit pack
 * instead receives the record types it needs and a function that builds its sections from their
 * rows.
 */
import { useState } from 'preact/hooks';
import { isOpenDefect } from '#contract/fleet/fleet-rules.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { AuditPack, type AuditSection } from '../../register/audit-pack.tsx';
import { expiryBadge, label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { rowsOf, vehiclePlate } from '../../register/records.ts';
import { RegisterList, statusColumn, vehicleColumn } from '../../register/register-list.tsx';
import { driverColumn, severityColumn } from '../fleet-columns.ts';

/**
 * Each type that auditSections reads through rowsOf has to be named here, and 'vehicle' also
 * serves the plates shown in the other sections. A new section over another type needs its entry
 * in this list as well. The const assertion keeps the names as literal types instead of widening
 * them to string.
 */
const AUDITED = [
  'vehicle',
  'driver',
  'compliance_document',
  'inspection_check',
  'vehicle_defect',
  'fleet_incident',
  'driver_log',
  'maintenance',
] as const;

/**
 * Builds the tables of the audit pack from the loaded rows. Headers and cells are matched by
 * position alone, so a column has to be added, moved or removed in both arrays at once. A section
 * with no records is still returned, with an empty list of rows.
 */
function auditSections(): AuditSection[] {
  // Read inside the function so that the shared headers follow the language at the time of the
  // call. Names and values pair up by position.
  const [vehicle, driver, type, date, status] = [
    label('vehicle'),
    label('driver'),
    WORDS.type(),
    WORDS.date(),
    WORDS.status(),
  ];
  const [expires, severity] = [lang('Expires', 'Inaisha'), lang('Severity', 'Uzito')];
  // Defects are narrowed to those isOpenDefect accepts; the other sections take every row that
  // rowsOf returns, whatever its status. In the licences section the vehicle column falls back to
  // the driver's name, so a driving licence without a vehicle still shows whose it is.
  return [
    {
      title: lang('Vehicle registry', 'Daftari la magari'),
      headers: [
        vehicle,
        lang('Make', 'Mtengenezaji'),
        lang('Model', 'Modeli'),
        lang('Chassis number', 'Namba ya chasisi'),
        status,
      ],
      rows: rowsOf('vehicle').map((row) => [
        row.plateNumber,
        row.make,
        row.model,
        row.chassisNumber,
        label(row.status),
      ]),
    },
    {
      title: lang('Licences, permits and insurance', 'Leseni, vibali na bima'),
      headers: [type, WORDS.reference(), vehicle, expires, status],
      rows: rowsOf('compliance_document').map((row) => [
        label(row.documentType),
        row.referenceNumber,
        vehiclePlate(row.vehicleId) || row.driverName,
        formatCalendarDate(row.expiresAt),
        label(row.status),
      ]),
    },
    {
      title: lang('Drivers', 'Madereva'),
      headers: [driver, lang('Licence number', 'Namba ya leseni'), lang('Licence class', 'Daraja la leseni'), expires],
      rows: rowsOf('driver').map((row) => [
        row.fullName,
        row.licenceNumber,
        row.licenceClass,
        formatCalendarDate(row.licenceExpiresAt),
      ]),
    },
    {
      title: lang('Hours of Service', 'Saa za kazi'),
      headers: [driver, date, vehicle, lang('Driving hours', 'Saa za kuendesha')],
      rows: rowsOf('driver_log').map((row) => [
        row.driverName,
        formatCalendarDate(row.logDate),
        vehiclePlate(row.vehicleId),
        row.drivingHours,
      ]),
    },
    {
      title: lang('Inspections', 'Ukaguzi'),
      headers: [vehicle, date, type, status],
      rows: rowsOf('inspection_check').map((row) => [
        vehiclePlate(row.vehicleId),
        formatCalendarDate(row.inspectedAt),
        label(row.inspectionType),
        label(row.status),
      ]),
    },
    {
      title: lang('Open defects', 'Kasoro zilizo wazi'),
      headers: [vehicle, lang('Defect', 'Kasoro'), severity, status],
      rows: rowsOf('vehicle_defect')
        .filter(isOpenDefect)
        .map((row) => [vehiclePlate(row.vehicleId), row.title, label(row.severity), label(row.status)]),
    },
    {
      title: label('maintenance'),
      headers: [vehicle, date, lang('Issue', 'Tatizo'), status],
      rows: rowsOf('maintenance').map((row) => [
        vehiclePlate(row.vehicleId),
        formatCalendarDate(row.maintenanceDate),
        row.issue,
        label(row.status),
      ]),
    },
    {
      title: lang('Incidents', 'Matukio'),
      headers: [vehicle, date, type, severity, status],
      rows: rowsOf('fleet_incident').map((row) => [
        vehiclePlate(row.vehicleId),
        formatCalendarDate(row.occurredAt),
        label(row.incidentType),
        label(row.severity),
        label(row.status),
      ]),
    },
  ];
}

/**
 * Vehicles are needed as well because the 'Held for' column turns a vehicleId into a plate, and
 * uses the driver's name when there is no plate. The time left is worked out from the expiry date,
 * separately from the stored status in the last column, so the two can say different things.
 */
function Documents() {
  return (
    <RegisterList<'compliance_document'>
      type="compliance_document"
      needs={['vehicle']}
      empty={lang(
        'No documents yet. Record insurance, licences and LATRA permits to be reminded before they expire.',
        'Bado hakuna hati. Andika bima, leseni na vibali vya LATRA ili ukumbushwe kabla havijaisha.',
      )}
      columns={[
        textColumn(lang('Document', 'Hati'), (document) => label(document.documentType), {
          strong: true,
          // The document number is not marked required in the form, so a row may have no detail
          // under its type.
          detail: (document) => document.referenceNumber,
        }),
        textColumn(lang('Held for', 'Inahusu'), (document) => vehiclePlate(document.vehicleId) || document.driverName),
        dateColumn(lang('Expires', 'Inaisha'), (document) => document.expiresAt),
        badgeColumn(lang('Time left', 'Muda uliobaki'), (document) => expiryBadge(document.expiresAt)),
        statusColumn(),
      ]}
    />
  );
}

/**
 * Lists incidents, with vehicles loaded for the plate column. No empty text is passed here, unlike
 * in Documents, so what an empty list says is left to RegisterList. The cost column shows the
 * estimate typed into the incident form.
 */
function Incidents() {
  return (
    <RegisterList<'fleet_incident'>
      type="fleet_incident"
      needs={['vehicle']}
      columns={[
        textColumn(lang('Incident', 'Tukio'), (incident) => label(incident.incidentType), {
          strong: true,
          // The place is free text from the form, shown as entered and not translated through
          // label.
          detail: (incident) => incident.locationText,
        }),
        vehicleColumn(),
        driverColumn(),
        dateColumn(WORDS.date(), (incident) => incident.occurredAt),
        severityColumn((incident) => incident.severity),
        amountColumn(lang('Estimated cost', 'Makadirio ya gharama'), (incident) => incident.estimatedCostAmount),
        statusColumn(),
      ]}
    />
  );
}

/**
 * The main button follows the tab, but only 'incidents' is singled out: on the audit tab it offers
 * a new document, just as on the documents tab. A further tab with its own kind of record would
 * need its own branch there.
 */
export function View() {
  // Kept in component state only, so the screen starts on the documents again whenever it is
  // mounted anew. The value must equal one of the option values below, as the content is chosen by
  // comparing these strings.
  const [tab, setTab] = useState('documents');
  const title = lang('Compliance', 'Uzingatiaji');
  // Only the chosen tab's content is mounted, so switching away discards any state inside it. The
  // audit pack gets auditSections itself, not its result, which leaves the call to AuditPack,
  // after it has been told which records are needed.
  return (
    <Screen
      title={title}
      mainAction={
        tab === 'incidents'
          ? newAction('incident', lang('Incident', 'Tukio'))
          : newAction('compliance', lang('Document', 'Hati'))
      }
    >
      <Tabs<string>
        label={title}
        value={tab}
        onChange={setTab}
        options={[
          { value: 'documents', label: lang('Documents', 'Hati') },
          { value: 'incidents', label: lang('Incidents', 'Matukio') },
          { value: 'audit', label: lang('Audit pack', 'Kifurushi cha ukaguzi') },
        ]}
      />
      {tab === 'documents' && <Documents />}
      {tab === 'incidents' && <Incidents />}
      {tab === 'audit' && (
        <AuditPack
          title={lang('LATRA / Insurer Fleet Compliance Pack', 'Kifurushi cha Uzingatiaji cha LATRA / Bima')}
          needs={AUDITED}
          sections={auditSections}
        />
      )}
    </Screen>
  );
}
