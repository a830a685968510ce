import { findDemoRecord } from '../server/findDemoRecord.ts';
import type { Records } from '../server/Store.ts';

/**
 * Every screen by module, as "user address → text shown there". `fillAddress` replaces placeholders such as "./" (a
 * project), "*" (a cabinet) and "M1" (a closure). The table is used by oneFault.spec.ts, accessibility.spec.ts and
 * smallPhone.spec.ts.
 */
const table = `
app:
crew1 /home → Auenviertel
crew1 /projects → Auenviertel
crew1 /tasks → Auenviertel
crew1 /more → Einstellungen
crew1 /browse/kvz → Auenviertel
office /home → Auenviertel
office /projects → Auenviertel
office /admin → Papierkorb

admin:
crew1 /settings → vorbereitete Aufgaben
crew1 /settings?tab=employees → Katrin Vogt
office /settings?tab=employees → Jonas Beck
office /settings?tab=company → Unternehmensname
office /users → Jonas Beck
office ./period-report → Restarbeiten
office /materials → DR-144-02
crew1 /materials → DR-144-02
office ./manage → Projekt löschen
office /admin/trash → Kirchplatz
office /cloud-storage → Nach Rotation entfernt

field-work:
crew1 ./ → KVz-Schränke
crew1 ./kvz → KVz 1
crew1 ./kvz/* → Checkliste
crew1 ./kvz/*/checklist → Kabelmontage
crew1 ./kvz/*/cassettes → Kassettenmontage
crew1 ./kvz/*/cables → Kabelmetrierung
crew1 ./kvz/*/photos → Foto
crew1 ./kvz/*/comments → Kommentar
crew1 ./muffen/M1/splice-map → Spleiß markieren
crew1 ./pops/Aue/splice-plan → Schritt 1 von 3
crew1 /offline?screen=packages → Auenviertel
crew1 /offline?project=. → Auenviertel
crew1 /offline?screen=queue → Warteschlange

objects:
crew1 ./kvz/*/checklist?onlineDetails=1 → Kabelmontage
office ./ → KVz-Schränke
office ./work.title → KVz 1
crew1 ./work.title → KVz 1
office ./kvz → KVz 1
office ./comments → Letzte Projektkommentare
office ./cables → VK 1
office ./evs → EVS 2
office ./reference → Faserkonzept
office ./splices → HK 1 Bahnhofstraße
crew1 ./splices → HK 1 Bahnhofstraße
office ./splices/open → Arbeit beginnen
crew1 ./splices/open?onlineDetails=1 → Arbeit beginnen
office ./members → Jonas Beck
office ./history → Fehler gemeldet
crew1 ./history → Fehler gemeldet
office ./reports → Lindenallee 14
crew1 ./reports → Lindenallee 14
office ./kvz/* → Checkliste
office ./kvz/*/details → Montierte Kassetten
office ./kvz/*/checklist → Kabelmontage
office ./kvz/*/photos → Foto
office ./kvz/*/comments → Kommentar
office ./kvz/*/cables → VK 1
office ./kvz/*/splice → HK 1 Bahnhofstraße
office ./kvz/*/history → KVz angelegt
office ./kvz/*/allocate/M1/VK → HK-Bd aus Reserve zuweisen
crew1 ./muffen/M1?onlineDetails=1 → Muffen-Checkliste
crew1 ./muffen/M1/checklist?onlineDetails=1 → Muffenmontage
crew1 ./muffen/M1/works?onlineDetails=1 → VK 1
crew1 ./muffen/M1/photos?onlineDetails=1 → Foto
crew1 ./muffen/M1/comments?onlineDetails=1 → Kommentar
office ./muffen/M1 → Muffen-Checkliste
office ./muffen/M1/checklist → Muffenmontage
office ./muffen/M1/works → VK 1
office ./muffen/M1/comments → Kommentar
office ./muffen/M1/photos → Foto
office ./muffen/M1/details → Muffenbezeichnung
office ./muffen/M1/history → Muffenmontage
office ./muffen/M3/checklist → Faserverteilung
office ./muffen/M3/works → Dokumentation
office ./popEvs → PoP Aue
crew1 ./pops/Aue?onlineDetails=1 → EVS-Felder
crew1 ./pops/Aue/evs?onlineDetails=1 → EVS 1
crew1 ./pops/Aue/evs/1 → HK 1 Bahnhofstraße
office ./pops/Aue → EVS-Felder
office ./pops/Aue/evs → EVS 2
office ./pops/Aue/evs/1 → HK 1 Bahnhofstraße
office ./pops/Aue/splice-plan → HK 1 Bahnhofstraße
crew1 ./pops/Aue/splice-plan?onlineDetails=1 → Spleißung ausgeführt
crew1 ./muffen/M1/splice-map?onlineDetails=1 → Nur offene Spleißaufgaben
office ./muffen/M1/splice-map?onlineDetails=1 → Aktiven Plan zurückziehen
office ./pops/Aue/cables → HK 1 Bahnhofstraße
office ./pops/Aue/installation → Kabelmontage
office ./pops/Aue/photos → Foto
office ./pops/Aue/comments → Kommentar
office ./pops/Aue/details → Quelldokumente
office ./pops/Aue/history → PoP angelegt
office ./cables/Altkabel → Bd 4
crew1 ./cables/Altkabel?onlineDetails=1 → Bd 4
office ./schachts → Uferweg 3
office ./schachts/new → Schachtnummer
office ./schachts/S1 → Deckel schwer
office ./bundles → MRV 14 Aue
office ./bundles/MRV → 1 · Rot
office /projects/Birkenpark/muffen/draft/splice-map?onlineDetails=1 → Tuben zuordnen
office /projects/Birkenpark/pops/draft/splice-plan?plan=draft → HK-Bd zu EVS zuordnen
office /projects/Gartenstadt/technicalChanges?change=first → Kabel endet laut Aufmaß in M5

network-planning:
office ./network-planning → KVz 1
office ./network-planning/cables → VK 1
office ./network-planning/created/kvz/1 → Muffe hinzufügen
office ./network-planning/advanced → Faserplanung
office ./network-planning/advanced/kvz/*/cables → VK 1
office /projects/Birkenpark/network-planning/muffen/draft/plan → Tuben zuordnen
office /projects/Birkenpark/network-planning/popEvs/draft/plan?plan=draft → HK-Bd zu EVS zuordnen
office ./splice-planning → KVz 1
office ./splice-planning/muffen → M1
office /projects/Birkenpark/splice-planning/kvz/102 → Bd 1
office ./network-planning/kvz/new → KVz-Nummer
office ./network-planning/popEvs/new → Bezeichnung
office ./network-planning/muffen/new → Muffenbezeichnung
office ./network-planning/schachts/new → Schachtnummer
office ./network-planning/cables/new → Kabelkapazität
office ./splice-planning/popEvs/Aue → Revision öffnen
office /projects/Birkenpark/splice-planning/popEvs/P2 → Kabel hinzufügen
office /projects/Birkenpark/splice-planning/muffen/draft → KVz 103
office ./splice-planning/muffen/M1 → Sichere Änderung
office ./network-planning/advanced/simple/muffen → Muffe hinzufügen
office ./network-planning/advanced/simple/kvz/* → VK 1
office /projects/Birkenpark/network-planning/advanced/simple/muffen/draft → KVz hinzufügen
office /projects/Birkenpark/network-planning/advanced/simple/popEvs/draft → EVS automatisch verteilen

views:
office ./kvz/*/trace → Wege
crew1 ./kvz/*/trace → Wege
office ./muffen/M1/trace → Wege
crew1 ./muffen/M1/trace → Wege
office ./pops/Aue/trace → Wege
crew1 ./pops/Aue/trace → Wege
crew1 ./topology → KVz 1
office ./topology → KVz 1
office ./map → Lindenallee 1
crew1 ./map → Lindenallee 1

documents:
office ./documents → Faserkonzept Auenviertel
crew1 ./documents → Faserkonzept Auenviertel
office ./documents/v2?page=4 → Faserzahl aus der Legende
crew1 ./documents/v2?page=4 → Faserzahl aus der Legende
office ./documents/v2?tab=versions → Frühere Version
crew1 ./documents/v2?tab=versions → Frühere Version
office ./documents/v2?tab=history → Dokumentverlauf
crew1 ./documents/v2?tab=history → Dokumentverlauf
office /projects/Birkenpark/documents/C?tab=reference → KVz 306
office /projects/Birkenpark/documents/C?tab=quality → Fehlende Erkennung
office /projects/Birkenpark/documents/C?tab=import → 1.0 ·
office /projects/Birkenpark/documents/C?tab=draft → KVz 301
office /projects/Birkenpark/documents/C?tab=draft&entry=S40 → Mit Projekt vergleichen
crew1 /projects/Birkenpark/planning → Arbeit beginnen
office /projects/Birkenpark/planning → Planungsvorschau
office /projects/Birkenpark/planning?part=Vorschläge → Prüfen und korrigieren
office /projects/Birkenpark/planning?part=PoP → EVS 1
office /projects/Birkenpark/projectAudit.section → Vollständigkeit nicht bestimmbar
office /projects/Birkenpark/projectAudit.section?tab=muffen → Parkstraße 30
office /projects/Birkenpark/projectAudit.section?tab=conflicts&source=applied → Widerspruch im Dokument
office /projects/Birkenpark/documents/C?tab=analysis → Schacht · S40
office /projects/Birkenpark/documents/C?tab=topology → Kabelabschluss

project-import:
office /projects/import → Mühlenblick
office /projects/import/Ahornhof → Vermutete Verbindungen
office /projects/import/Lindenhof → Excel-Datenprüfung
office /projects/import/Ulmenhof → Technische Diagnose
office /projects/import/Auenviertel → Projekt öffnen
office /projects/import/Erlenhof → HK 71 · HK-Bd 8
`;

export interface Screen {
  readonly module: string;
  readonly login: string;
  readonly address: string;
  readonly word: string;
}

export const screens: readonly Screen[] = table
  .trim()
  .split('\n\n')
  .flatMap((part) => {
    const [module = '', ...lines] = part.split('\n');
    return lines.map((line) => {
      const [, login, address, word] = /^(\S+) (\S+) → (.+)$/.exec(line) ?? [];
      if (!login || !address || !word) throw new Error(`Not a screen: ${line}`);
      return { module: module.replace(':', ''), login, address, word };
    });
  });

/** Replaces the placeholders in the address of a screen by ids of the demo company. */
export function fillAddress({ address }: Pick<Screen, 'address'>, { projects, imports }: Records): string {
  const project = findDemoRecord(projects, 'name', 'Auenviertel');
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 1');
  const garden = findDemoRecord(projects, 'name', 'Gartenstadt');
  const [change = ''] = garden.technicalChanges.keys();
  const park = findDemoRecord(projects, 'name', 'Birkenpark');
  const popDraft = [...park.plans.values()].find(
    ({ ownerKind, status }) => ownerKind === 'Pop' && status === 'DRAFT',
  );
  const splices = [...project.plans.values()].flatMap((plan) =>
    plan.status === 'APPROVED' ? plan.assignments : [],
  );
  const openSplice = splices.find(({ progress }) => progress.startedAt === null && !progress.completed);
  const entries = [...park.importEntries.values()];
  const documents = [...project.documents.values(), ...park.documents.values()];
  const imported = [...park.importApplications.values()].find(({ status }) => status === 'APPLIED');
  if (address === './') return `/projects/${project.id}`;
  return address
    .replace('./', `/projects/${project.id}/`)
    .replace('Gartenstadt', garden.id)
    .replace('Birkenpark', park.id)
    .replace(/(?<=kvz\/)102/, findDemoRecord(park.kvz, 'number', 'KVz 102').id)
    .replace('muffen/draft', `muffen/${findDemoRecord(park.muffen, 'designation', 'M2').id}`)
    .replace(/(?<=(pops|popEvs)\/)draft/, `${popDraft?.ownerId}`)
    .replace('plan=draft', `plan=${popDraft?.id}`)
    .replace(
      /(?<=projects\/import\/)[^/?]+/,
      (word) => [...imports.values()].find(({ source }) => source.fileName.includes(word))?.id ?? word,
    )
    .replace('=first', `=${change}`)
    .replace('=applied', `=${imported?.id}&run=${imported?.analysisId}`)
    .replace('=.', `=${project.id}`)
    .replace('*', kvz.id)
    .replace(/(?<=(muffen|allocate)\/)M\d/, (name) => findDemoRecord(project.muffen, 'designation', name).id)
    .replace(/(?<=popEvs\/)P2/, findDemoRecord(park.pops, 'designation', 'P2').id)
    .replace(/(?<=(pops|popEvs)\/)Aue/, findDemoRecord(project.pops, 'designation', 'PoP Aue').id)
    .replace(/(?<=evs\/)1$/, findDemoRecord(project.evs, 'number', 1).id)
    .replace(/(?<=cables\/)Altkabel/, findDemoRecord(project.cables, 'cableDesignation', 'Altkabel 7').id)
    .replace(/VK$/, findDemoRecord(project.cables, 'cableDesignation', 'VK 1 Lindenallee').id)
    .replace(/(?<=entry=)\w+/, (name) => entries.find(({ fields }) => fields.number === name)?.id ?? name)
    .replace(
      /(?<=documents\/)\w+(?=\?|$)/,
      (version) => documents.find(({ documentVersion }) => documentVersion === version)?.id ?? version,
    )
    .replace(/(?<=splices\/)open/, openSplice?.id ?? '')
    .replace(/(?<=schachts\/)S\d/, (number) => findDemoRecord(project.schachts, 'number', number).id)
    .replace(/(?<=bundles\/)MRV/, findDemoRecord(project.bundles, 'designation', 'MRV 40 Uferweg').id);
}
