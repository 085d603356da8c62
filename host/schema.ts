// What a request must bring, for fastify to check.

/** Texts of these names. */
export const texts = (...names: string[]) => ({
  type: 'object',
  required: names,
  properties: Object.fromEntries(names.map((name) => [name, { type: 'string' }])),
});
