import type { MapModel } from '../../core/contracts/mapModel.ts';
import { mergeById } from '../../offline/packages/mergePackages.ts';
import { countPlaces } from './mapModelFromPackage.ts';

/**
 * Replaces objects of the fetched map by those on the device, so that the map agrees with the device's other
 * screens. A fetched object with a higher version stays, since it is newer than the device's copy.
 */
export function layOverFetched(fetched: MapModel, device: MapModel): MapModel {
  const versions = new Map(fetched.objects.map(({ id, version }) => [id, version]));
  const current = device.objects.filter(({ id, version }) => version >= (versions.get(id) ?? 0));
  const objects = mergeById(fetched.objects, current);
  return { ...fetched, counts: countPlaces(objects), objects };
}
