/** Runs in the page. Counts the images on the device, thumbnails included. */
export function countStoredImages(): Promise<number> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open('nrv-offline');
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => {
      const records = opening.result.transaction('records').objectStore('records').getAllKeys();
      records.onsuccess = () => {
        opening.result.close();
        resolve(records.result.filter((key) => /^photo/.test(String(key))).length);
      };
    };
  });
}
