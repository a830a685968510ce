/*
 * Files three error reports, moves two of them on, and then adds history entries about corrected
 * data. A report has to be filed before it can be reviewed, since the review takes the record that
 * filing returns. The objects are looked up by name and must exist, and the last history entry
 * refers to a document of the site.
 */
import { fileReport, reviewReport } from '../changes/changeReport.ts';
import { logActivity } from '../changes/logActivity.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { Demo } from './Demo.ts';

/**
 * Adds error reports from crews, in every state but rejected, and history entries about corrections by the office.
 */
export function addCorrections(demo: Demo): void {
  reportErrors(demo);
  logCorrections(demo);
}

function reportErrors({ site, by, office, crew1, crew2 }: Demo): void {
  const kvz = findDemoRecord(site.kvz, 'number', 'KVz 2');
  const muffe = findDemoRecord(site.muffen, 'designation', 'M1');
  const pop = findDemoRecord(site.pops, 'designation', 'PoP Aue');

  // Suggests the address that the POP has now, so that the finished report agrees with the
  // corrected record.
  const done = fileReport(site, { kind: 'Pop', objectId: pop.id }, by(crew2, 9), {
    field: 'address',
    incorrect: 'Bahnhofstraße 10',
    suggested: pop.address ?? '',
    comment: 'Der Eingang liegt an der Ecke.',
  });
  // The report has just been filed and not been changed since, so the review refers to version 0.
  reviewReport(site, done, by(office, 8), {
    version: 0,
    status: 'DONE',
    note: 'Adresse nach Ortstermin berichtigt.',
  });
  const inReview = fileReport(site, { kind: 'Muffe', objectId: muffe.id }, by(crew1, 4), {
    field: 'designation',
    incorrect: 'M1',
    suggested: 'M1a',
    comment: 'Auf dem Deckel steht M1a.',
  });
  reviewReport(site, inReview, by(office, 3), { version: 0, status: 'REVIEWING', note: '' });
  // This report isn't reviewed, so it keeps the state in which it was filed.
  fileReport(site, { kind: 'Kvz', objectId: kvz.id }, by(crew1, 1), {
    field: 'address',
    incorrect: kvz.address,
    suggested: 'Lindenallee 14',
    comment: 'Der Schrank steht auf der anderen Straßenseite.',
  });
}

function logCorrections({ site, by, office }: Demo): void {
  const kvz = findDemoRecord(site.kvz, 'number', 'KVz 1');
  const cable = findDemoRecord(site.cables, 'cableDesignation', 'HK 1 Bahnhofstraße');
  // The position before is made up, while the one after is read from the cabinet, so the history
  // ends at what the map shows.
  logActivity(site, by(office, 2), 'MANUAL_METADATA_UPDATED', 'Kvz', kvz.id, {
    reason: 'Eingemessen am 12. des Monats.',
    before: { latitude: 52.5012, longitude: 13.4012 },
    after: {
      latitude: kvz.latitude,
      longitude: kvz.longitude,
      source: { accessToken: 'abc', sourcePage: 3 },
    },
  });
  logActivity(site, by(office, 2), 'SPLICE_RESERVES_UPDATED', 'CableConnection', cable.id, {
    tubeIds: cable.tubeIds,
  });
  // Pushed straight into the history, with its source beside the changes and not within them.
  // `at(-1)` picks the document added last.
  const { at, userId, newId } = by(office, 2);
  site.activity.push({
    ...{ id: newId(), action: 'SOURCE_DOCUMENT_CREATED', createdAt: at, actorId: userId },
    ...{ kind: 'Project', objectId: site.id, changes: { name: 'Faserkonzept Auenviertel' } },
    source: { documentId: [...site.documents.keys()].at(-1), page: 3, reference: 'Tabelle 2' },
  });
}
