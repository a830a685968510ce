/** Test helper: changes a stored entry without the layer's knowledge, as a fault or an older build would. */
export function changeStored(name: string, key: string, change: object, store = 'records'): Promise<void> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(name);
    opening.onsuccess = () => {
      const transaction = opening.result.transaction(store, 'readwrite');
      const reading = transaction.objectStore(store).get(key);
      reading.onsuccess = () => transaction.objectStore(store).put({ ...reading.result, ...change });
      transaction.oncomplete = () => {
        opening.result.close();
        resolve();
      };
      transaction.onabort = () => reject(transaction.error);
    };
  });
}
