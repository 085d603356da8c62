// What HTML of the backend may consist of.
export const HTML_TAGS = (
  'a address article aside b blockquote br caption center code dd del details div dl dt em figcaption figure footer ' +
  'h1 h2 h3 h4 h5 h6 header hgroup hr i img ins li main nav ol p pre s section small span strong sub summary sup ' +
  'table tbody td tfoot th thead tr u ul'
).split(' ');
