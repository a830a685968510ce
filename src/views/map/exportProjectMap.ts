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
 * Hands the map to a navigation application: the server's file, or without the server one written here, which says when
 * it holds only a part of the project.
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
  // An installed shell's own address leads nowhere outside it.
  const origin = isNativeShell() ? API_ORIGIN : location.origin;
  return new Blob([buildKml(map, `${origin}/map-pin.png`, part)], { type: KML_TYPE });
}

function fetchKmz(projectId: string): Promise<Blob> {
  const path = apiPath`/projects/${projectId}/export/kmz`;
  return serverClient.fetchFile(path, { isQuiet: true, timeoutMs: LONG_REQUEST_TIMEOUT_MS });
}
