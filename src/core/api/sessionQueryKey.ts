/** Where the query cache keeps the signed-in user's `AuthSession`, or null after a sign-out. */
export const sessionQueryKey = ['auth'] as const;
