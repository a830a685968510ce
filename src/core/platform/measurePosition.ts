/** Where the device is, as exactly as it can tell. A measurement up to `maximumAge` milliseconds old will do. */
export function measurePosition(maximumAge: number): Promise<GeolocationPosition> {
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(resolve, reject, {
      enableHighAccuracy: true,
      maximumAge,
      timeout: 10_000,
    });
  });
}
