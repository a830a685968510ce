/*
 * Serves the map of a project and lets users set coordinates, geocode addresses and download a KMZ
 * file. Reading, geocoding and exporting start from the same map model, which is built anew for
 * each call, so they agree on the objects and on which of them have coordinates.
 */
import { strToU8, zipSync } from 'fflate';
import { LocationType } from '../../src/core/contracts/enumerations.ts';
import { CoordinatesInput, GeocodeInput, type MapModel } from '../../src/core/contracts/mapModel.ts';
import { buildKml } from '../../src/views/map/buildKml.ts';
import { mapModelFromPackage } from '../../src/views/map/mapModelFromPackage.ts';
import { changeCoordinates } from '../changes/changeCoordinates.ts';
import { geocodeObjects } from '../changes/geocodeObjects.ts';
import { FileAnswer } from '../http/FileAnswer.ts';
import { type ProjectCall, projectRequest, requireAdmin } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import { packageView } from '../views/packageView.ts';

/** The map of a project: coordinates, geocoding and export. */
export const mapRequests = [
  projectRequest('GET /map', {}, mapOf),

  projectRequest('PATCH /map/coordinates/:kind/:objectId', {}, ({ project, user, param, read, change }) => {
    // The path writes the kind as in Kvz, while the options are in capitals, so it is compared as
    // KVZ. An unknown kind is refused by found.
    const type = found(LocationType.options.find((option) => option === param('kind').toUpperCase()));
    const input = read(CoordinatesInput);
    // The source is known only once the body has been read, so the route can't be adminOnly as a
    // whole. GPS positions stay open to crews.
    if (input.source === 'MANUAL') requireAdmin(user);
    changeCoordinates(project, type, param('objectId'), change(), input);
    return {};
  }),

  projectRequest('POST /map/geocode', { adminOnly: true }, (call) => {
    const input = call.read(GeocodeInput);
    return geocodeObjects(call.project, mapOf(call).objects, call.change(), input);
  }),

  projectRequest('GET /export/kmz', {}, (call) => {
    const map = mapOf(call);
    // Refuses before building the file, so nobody downloads a map without a single place.
    if (map.counts.geocodedObjects === 0) throw new Refusal(409, 'MAP_NO_COORDINATES');
    // The Host header makes the link lead back to the address under which the client reached the
    // server.
    const kml = buildKml(map, `http://${call.headers.host}/map-pin.png`);
    // A KMZ file is a zip archive with a KML document inside.
    const bytes = Buffer.from(zipSync({ 'doc.kml': strToU8(kml) }));
    return new FileAnswer(bytes, 'application/vnd.google-earth.kmz');
  }),
];

function mapOf({ store, project, user }: ProjectCall): MapModel {
  return mapModelFromPackage(packageView(store, project, user, undefined));
}
