/*
 * Creates the projects of both companies and fills many of them with numbered cabinets. `add`
 * makes an active project in its user's company; archiving and deletion are then set directly on
 * the returned record. Projects date from 100 days ago, and the changes to them are more recent.
 * Later steps find several of these projects by name, and count on the cabinets' numbers and
 * places.
 */
import type { Change } from '../Change.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createProject } from '../changes/createProject.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Records } from '../Store.ts';
import { daysByProject } from './addNeudorf.ts';
import type { ChangeBy } from './Demo.ts';
import { placeInProject } from './placeOnMap.ts';

interface People {
  readonly office: UserRecord;
  readonly crew1: UserRecord;
  readonly crew2: UserRecord;
  readonly neighbourOffice: UserRecord;
}

/**
 * Adds all projects, and returns the two that get most of the data. Most others make lists long, or are
 * archived or in the trash.
 */
export function addProjects(records: Records, by: ChangeBy, people: People) {
  const { office, crew1, crew2, neighbourOffice } = people;
  // The user decides the company as well as the author, so passing `neighbourOffice` puts a
  // project in the second company.
  const add = (name: string, locality = 'Musterstadt', description: string | null = null, user = office) => {
    const input = { name, locality, description, status: 'ACTIVE' } as const;
    return createProject(records, by(user, 100), user.companyId, input);
  };
  const site = add('Auenviertel', 'Musterstadt', 'Ausbau Auenviertel, Los 1 bis 3.');
  const planning = add('Birkenpark', 'Musterstadt', 'Spleißplanung in Arbeit.');
  // `addLargeClosure` connects the first 28 of these cabinets and puts shafts at places 0 and 211,
  // on either side of the range.
  addCabinets(records, add('Dorfring', 'Altdorf'), by(office, 80), 210);
  add('Erlengrund', 'Altdorf');
  addCabinets(records, add('Feldstraße'), by(office, 80), 3);
  addCabinets(records, add('Gartenstadt'), by(office, 80), 3);
  add('Hafenkante 2023', '').status = 'ARCHIVED';
  // Takes the names from the table in `addNeudorf`, which looks up these projects again. Two
  // cabinets each are what its 17 days of work are based on.
  for (const name of Object.keys(daysByProject))
    addCabinets(records, add(name, 'Neudorf'), by(office, 80), 2);
  addToTrash(records, add('Kirchplatz'), by(office, 29), [crew1, crew2]);
  addToTrash(records, add('Mühlweg'), by(office, 45), []);

  addCabinets(records, add('Leuchtturmweg', 'Nordhafen', null, neighbourOffice), by(neighbourOffice, 60), 4);
  add('Deichstraße', 'Nordhafen', null, neighbourOffice).status = 'ARCHIVED';
  return { site, planning };
}

/**
 * Number, address and place count together from 1, so KVz 3 is at house number 3 and place 3.
 */
function addCabinets(records: Records, project: ProjectRecord, change: Change, count: number): void {
  for (let number = 1; number <= count; number += 1) {
    createKvz(project, change, {
      number: `KVz ${number}`,
      address: `${project.name} ${number}`,
      plannedCassettes: 4,
      ...placeInProject(records, project, number),
    });
  }
}

/** Moves a project to the trash. For each reporter, a device has reported undelivered work. */
function addToTrash(
  records: Records,
  project: ProjectRecord,
  change: Change,
  reporters: readonly UserRecord[],
): void {
  // The cabinets are added while the project is not yet marked as deleted, with the same change
  // that then deletes it.
  addCabinets(records, project, change, 2);
  project.deletedAt = change.at;
  project.deletedById = change.userId;
  for (const [index, user] of reporters.entries()) {
    // A new id stands for the device. The first reporter has 3 pending entries and no photos, the
    // second 4 entries and 1 photo; an empty list of reporters leaves no devices.
    project.blockedDevices.set(change.newId(), {
      userId: user.id,
      reportedAt: change.at,
      pendingCount: 3 + index,
      photoCount: index,
    });
  }
}
