/**
 * Sends a decision. `onDone` runs once the service has stored it, which may turn out late, and never after a
 * refusal.
 */
export type SendReview<Review> = (review: Review, onDone?: () => void) => void;
