import { LocationType } from '../../src/core/contracts/enumerations.ts';
import { CoordinatesInput } from '../../src/core/contracts/mapModel.ts';
import { mapModelFromPackage } from '../../src/views/map/mapModelFromPackage.ts';
import { changeCoordinates } from '../changes/changeCoordinates.ts';
import { projectRequest, requireAdmin } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { packageView } from '../views/packageView.ts';

/** Where the objects of a project stand. */
export const mapRequests = [
  projectRequest('GET /map', {}, ({ store, project, user }) =>
    mapModelFromPackage(packageView(store, project, user, undefined)),
  ),

  projectRequest('PATCH /map/coordinates/:kind/:objectId', {}, ({ project, user, param, read, change }) => {
    const type = found(LocationType.options.find((option) => option === param('kind').toUpperCase()));
    const input = read(CoordinatesInput);
    if (input.source === 'MANUAL') requireAdmin(user);
    changeCoordinates(project, type, param('objectId'), change(), input);
    return {};
  }),
];
