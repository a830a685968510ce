import { filterFreshGpsFix, type GpsFix } from '../core/contracts/photos.ts';

/** Measures the device's position now, for one photo. */
export async function captureGpsFix(): Promise<GpsFix> {
  const { geolocation } = navigator;
  if (!geolocation) throw new Error('PHOTO_GPS_UNAVAILABLE');
  const { coords, timestamp } = await new Promise<GeolocationPosition>((resolve, reject) => {
    geolocation.getCurrentPosition(resolve, reject, {
      enableHighAccuracy: true,
      maximumAge: 0,
      timeout: 10_000,
    });
  });
  const fix = filterFreshGpsFix({
    latitude: coords.latitude,
    longitude: coords.longitude,
    accuracy: coords.accuracy,
    measuredAt: new Date(timestamp).toISOString(),
    source: 'GEOLOCATION_API',
  });
  if (!fix) throw new Error('PHOTO_GPS_STALE');
  return fix;
}
