import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { API_ORIGIN, serverClient } from '../../core/api/serverClient.ts';
import type { MapModel } from '../../core/contracts/mapModel.ts';
import { isNativeShell } from '../../core/platform/isAndroidShell.ts';
import { shareOrDownload } from '../../core/platform/shareOrDownload.ts';
import { buildKml, safeFileName } from './buildKml.ts';

const KML_TYPE = 'application/vnd.google-earth.kml+xml;charset=utf-8';

/**
 * Passes the map to a navigation app: the server's KMZ file, or a KML file written on the device if the server
 * can't be used. `part` is added to the KML file and says how much of the project it contains.
 */
export async function exportProjectMap(
  map: MapModel,
  localOnly: boolean,
  part: string | undefined,
): Promise<'shared' | 'downloaded'> {
  const { id, name } = map.project;
  const file = localOnly ? writeKml(map, part) : await fetchKmz(id);
  return shareOrDownload(file, `Duderedi_${safeFileName(name)}.${localOnly ? 'kml' : 'kmz'}`, name);
}

function writeKml(map: MapModel, part: string | undefined): Blob {
  if (map.counts.geocodedObjects === 0) throw new ApiError(409, 'MAP_NO_COORDINATES');
  // Inside a native shell, other apps can't load the pin from the page's own origin.
  const origin = isNativeShell() ? API_ORIGIN : location.origin;
  return new Blob([buildKml(map, `${origin}/map-pin.png`, part)], { type: KML_TYPE });
}

function fetchKmz(projectId: string): Promise<Blob> {
  const path = apiPath`/projects/${projectId}/export/kmz`;
  return serverClient.fetchFile(path, 'ZIP', { isQuiet: true, timeoutMs: LONG_REQUEST_TIMEOUT_MS });
}
