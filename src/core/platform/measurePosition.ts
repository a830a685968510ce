/**
 * Returns the position of the device, as precisely as possible. Accepts a measurement of up to `maximumAge`
 * milliseconds ago.
 */
export function measurePosition(maximumAge: number): Promise<GeolocationPosition> {
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(resolve, reject, {
      enableHighAccuracy: true,
      maximumAge,
      timeout: 10_000,
    });
  });
}
