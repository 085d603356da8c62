// The feed of recommended videos.
export function NewGoodLookingPage() {
  return null;
}
